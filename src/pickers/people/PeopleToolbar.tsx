import { type ReactNode, useMemo, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { Avatar } from '../../ui/look/Avatar.tsx'
import { AddIcon, ArrowBackIcon } from '../../ui/look/icons.tsx'
import { NavigationOverlay } from '../../ui/stack/NavigationOverlay.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import { PeopleActions } from './PeopleActions.tsx'
import { PeopleList } from './PeopleList.tsx'
import css from './PeopleToolbar.module.css'
import people from './people.module.css'
import { ShownPeoplePicker } from './ShownPeoplePicker.tsx'
import { usePeopleChoice, useShownPeople } from './shownPeople.ts'

interface Props {
  /** Set if the user cannot choose other people. */
  hidesPeople?: boolean
  /** The label of the create button. */
  createLabel: string
  onCreate?: () => void
  /** Further buttons, between the two. */
  tools?: ReactNode
}

/** The toolbar at the foot of the page on phones: the people shown, and a create button. */
export function PeopleToolbar({ hidesPeople, createLabel, onCreate, tools }: Props) {
  return (
    <div className={css.toolbar}>
      {!hidesPeople && <People />}
      <div className={css.tools}>{tools}</div>
      {onCreate && (
        <button type="button" className={css.add} aria-label={createLabel} onClick={onCreate}>
          <AddIcon size={20} />
        </button>
      )}
    </div>
  )
}

function People() {
  const t = useT()
  const { userIds, renderAvatar } = usePeopleChoice()
  const [first, ...others] = useShownPeople(userIds)
  const [isOpen, setIsOpen] = useState(false)
  const initialView = useMemo(() => ({ view: <PeopleView />, breadcrumbTitle: t('CALENDAR.SHOWFOR') }), [t])
  const open = () => setIsOpen(true)
  return (
    <>
      <button type="button" className={css.person} aria-label={t('CALENDAR.SHOWFOR')} onClick={open}>
        {first ? renderAvatar(first, 'xl') : <Avatar placeholder size="xl" />}
      </button>
      {others.length > 0 && (
        <button type="button" className={css.others} onClick={open}>
          +{others.length}
        </button>
      )}
      <NavigationOverlay open={isOpen} close={() => setIsOpen(false)} initialView={initialView} />
    </>
  )
}

function PeopleView() {
  const t = useT()
  const { go, close } = useHistoryStack()
  return (
    <div className={css.view}>
      <Head title={t('CALENDAR.SHOWFOR')} onBack={() => void close()}>
        <PeopleActions canSaveAgain onAdd={() => void go({ view: <PickerView /> })} />
      </Head>
      <div className={people.scroll}>
        <PeopleList />
        {usePeopleChoice().renderSaved?.(() => void close())}
      </div>
    </div>
  )
}

function PickerView() {
  const t = useT()
  const { goBack } = useHistoryStack()
  return (
    <div className={css.view}>
      <Head title={t('USER_PICKER.ADD_USER')} onBack={() => void goBack()} />
      <ShownPeoplePicker />
    </div>
  )
}

function Head({ title, onBack, children }: { title: string; onBack: () => void; children?: ReactNode }) {
  const t = useT()
  return (
    <header className={css.head}>
      <IconButtonWithTooltip
        quiet
        size="large"
        icon={<ArrowBackIcon size={20} />}
        tooltip={t('LOGIN.MFA.BACK')}
        onClick={onBack}
      />
      <h2>{title}</h2>
      {children}
    </header>
  )
}
