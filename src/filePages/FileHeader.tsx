/*
 * Renders the header of a file page in a wide and a small form, and the menu that the small header
 * shares with the foot of an upright phone. Both forms take the record, the contact and the note
 * from the file page context and change them through its functions, so they keep no state of their
 * own. The ids for browsing come from the address. In the small form, the first button leads out
 * of a contact or the base data before it closes the page.
 */
import { ChevronLeft, ChevronRight, LayoutGrid, List, SquareDashedMousePointer, StickyNote } from 'lucide-react'
import { useLocation } from 'react-router'
import type { FileViewMode } from '../core/settings/catalogue.ts'
import { TenantLink, useTenantNavigate } from '../core/tenant.tsx'
import { type TextKey, useT } from '../i18n/texts.ts'
import { useIsScreenFrom, useIsUpright } from '../lib/dom.ts'
import { namedAction } from '../ui/buttons/actions.ts'
import { BaseActionButton } from '../ui/buttons/BaseActionButton.tsx'
import { CloseButton } from '../ui/buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { MenuSelectButton } from '../ui/buttons/MenuSelectButton.tsx'
import { stepBack } from '../ui/layers/layers.tsx'
import { ToolbarMenu } from '../ui/layers/ToolbarMenu.tsx'
import { Chip } from '../ui/look/Chip.tsx'
import { ArrowBackIcon, CloseIcon, EditIcon, SettingsIcon } from '../ui/look/icons.tsx'
import page from '../ui/look/page.module.css'
import { RecordTitle } from '../ui/look/RecordTitle.tsx'
import text from '../ui/look/text.module.css'
import { maskPath, useOpenMask } from '../ui/screens/openMask.tsx'
import { sections } from '../ui/screens/sections.ts'
import { usePageKeys } from '../ui/screens/usePageKeys.ts'
import css from './FilePage.module.css'
import { FileReach } from './FileReach.tsx'
import { type FileType, useFilePage } from './filePageContext.ts'
import { usePageQuery } from './usePageQuery.ts'
import { useViewMode } from './useViewMode.ts'

const titles = {
  customer: 'CUSTOMER.PAGE_TITLE',
  supplier: 'SUPPLIER.PAGE_TITLE',
  project: 'PROJECT.PAGE_TITLE',
} as const satisfies Record<string, TextKey>

/**
 * The entries are read with Object.entries, so their order here is the order of the options in the
 * menu.
 */
const modes: Record<FileViewMode, { name: TextKey; Icon: typeof LayoutGrid }> = {
  list: { name: 'FILEPAGE.LAYOUT.CHRONOLOGICAL', Icon: List },
  tiles: { name: 'FILEPAGE.LAYOUT.WIDGET', Icon: LayoutGrid },
  individual: { name: 'FILEPAGE.LAYOUT.INDIVIDUAL', Icon: SquareDashedMousePointer },
}

/** The header of a file page: its name, the close button and the layout options. */
export function FileHeader({ onClose }: { onClose: () => void }) {
  // Crossing the lg width replaces one component by the other, so the hooks of a form only run
  // while it is shown.
  return useIsScreenFrom('lg') ? <WideHeader onClose={onClose} /> : <SmallHeader onClose={onClose} />
}

/**
 * A chosen contact appears as a chip, and deleting the chip returns to the whole record. The
 * settings and the edit button are hidden meanwhile, because they act on the record and not on the
 * contact. If the record is missing, browsing stays possible, so that users can go on to the next
 * one.
 */
function WideHeader({ onClose }: { onClose: () => void }) {
  const t = useT()
  // The note button is only disabled if there is neither a note nor the right to edit. Users
  // without the right can thus still read an existing note.
  const { type, id, title, isComing, isMissing, path, contactId, contactName, chooseContact, note, mayEdit, openNote } =
    useFilePage()
  const { handler: openMask } = useOpenMask()
  return (
    <header className={`${page.head} ${page.ruled} ${css.head}`}>
      <CloseButton size="large" onClick={onClose} />
      <h1 className={text.ellipsis}>
        <TenantLink to={maskPath(path, { entity: type, id })}>
          <RecordTitle kind={t(titles[type])} name={title} isComing={isComing} />
        </TenantLink>
      </h1>
      <div className={css.actions}>
        {contactId && <Chip label={contactName ?? ''} maxWidth={18} handleDelete={() => chooseContact(undefined)} />}
        {!isMissing && <ViewModes />}
        <FilePagination />
        {!isMissing && (
          <IconButtonWithTooltip
            icon={<StickyNote size={20} />}
            tooltip={t('FILE.YELLOW_NOTE.TOOLTIP')}
            disabled={!note && !mayEdit}
            disableReason={t('RIGHTS.MISSING')}
            onClick={() => openNote(true)}
          />
        )}
        {!isMissing && !contactId && (
          <>
            <IconButtonWithTooltip
              quiet
              icon={<SettingsIcon size={20} />}
              tooltip={t('COMMON.SETTINGS')}
              href={settingsPath(path, type)}
            />
            <BaseActionButton
              icon={<EditIcon size={20} />}
              title={t('MASK.EDIT')}
              onClick={() => openMask({ entity: type, id })}
            />
          </>
        )}
      </div>
    </header>
  )
}

/** On an upright phone, the buttons are at the foot of the page, where the thumb reaches them. */
export function useHasFoot() {
  // Both hooks are called before their results are combined. Written as one condition, the second
  // call would be skipped on wide screens, and React needs the same hooks in each render.
  const [isWide, isUpright] = [useIsScreenFrom('md'), useIsUpright()]
  return !isWide && isUpright
}

function SmallHeader({ onClose }: { onClose: () => void }) {
  const t = useT()
  const { type, title, isComing, isMissing, contactId, contactName, chooseContact, isBaseDataOpen, openBaseData } =
    useFilePage()
  // If the address names both a contact and the base data, the contact wins.
  const isBaseData = isBaseDataOpen && !contactId
  const isInside = !!contactId || isBaseData
  const hasFoot = useHasFoot()
  const { state } = useLocation()
  const goBack = () => {
    // The page sets this state when a selection on a small screen adds an entry to the history, so
    // there is an entry to return to. If the page was opened directly with a contact in its
    // address, the state is missing, and the selection is cleared in place instead.
    if (state?.isInside) stepBack()
    else if (contactId) chooseContact(undefined)
    else openBaseData(false)
  }
  // Inside a contact or the base data, the name of the record takes the place of its kind, and the
  // contact or the words for the base data take the place of the name. Until the name is known,
  // the kind is shown.
  return (
    <header className={`${page.head} ${page.ruled}`}>
      <IconButtonWithTooltip
        quiet
        size="large"
        icon={isInside ? <ArrowBackIcon size={20} /> : <CloseIcon size={20} />}
        tooltip={t(isInside ? 'LOGIN.MFA.BACK' : 'ALERTS.CLOSE')}
        onClick={isInside ? goBack : onClose}
      />
      <h1 className={text.ellipsis}>
        <RecordTitle
          kind={(isInside && title) || t(titles[type])}
          name={isBaseData ? t('CUSTOMER.BASE_DATA') : contactId ? (contactName ?? undefined) : title}
          isComing={isComing}
        />
      </h1>
      <div className={css.actions}>
        <FilePagination />
        {!isMissing && !contactId && !hasFoot && <FileReach />}
        {!isMissing && (contactId || !hasFoot) && <FileMenu />}
      </div>
    </header>
  )
}

/** The settings of the facts beside the records. */
const settingsPath = (path: string, type: FileType) => `${path}/details/file-settings/${type}`

function ViewModes() {
  const t = useT()
  const { viewMode, setViewMode } = useViewMode()
  // Object.entries gives the keys as plain strings, hence the cast back to the view modes.
  const options = Object.entries(modes).map(([id, { name, Icon }]) => ({
    id: id as FileViewMode,
    name: t(name),
    icon: <Icon size={20} />,
  }))
  return (
    <MenuSelectButton label={t('SETTINGS.TABLES.LAYOUT')} value={viewMode} options={options} onChange={setViewMode} />
  )
}

/** Everything that users can do with the page on small screens. */
export function FileMenu() {
  const t = useT()
  const { type, id, path, contactId, isBaseDataOpen, note: stored, mayEdit, isNoteOpen, openNote } = useFilePage()
  const navigate = useTenantNavigate()
  const { viewMode, setViewMode } = useViewMode()
  const { handler: openMask } = useOpenMask()
  // With a contact chosen, its form opens and gets the customer or supplier as a template.
  // Otherwise the form of the record itself opens.
  const edit = () =>
    openMask(contactId ? { entity: 'contact', id: contactId, template: { entity: type, id } } : { entity: type, id })
  const settings = {
    title: t('COMMON.SETTINGS'),
    IconComponent: SettingsIcon,
    onClick: () => navigate(settingsPath(path, type)),
  }
  // While the note is open, the entry is disabled with an empty reason, because a missing right
  // would be the wrong explanation.
  const note = {
    title: t('FILE.YELLOW_NOTE.TITLE'),
    IconComponent: StickyNote,
    disabled: isNoteOpen || (!stored && !mayEdit),
    disableReason: isNoteOpen ? '' : t('RIGHTS.MISSING'),
    onClick: () => openNote(true),
  }
  // Widgets cannot be arranged on small screens.
  const other = viewMode === 'list' ? 'tiles' : 'list'
  // The entry names the layout it leads to, not the present one. The list leads to the tiles; the
  // tiles and the individual layout both lead to the list.
  const arrange = { title: t(modes[other].name), IconComponent: modes[other].Icon, onClick: () => setViewMode(other) }
  // A chosen contact leaves only the edit entry in the first section. With the base data open, no
  // records are visible, so the layout cannot be changed.
  return (
    <ToolbarMenu
      size="large"
      sections={[
        [namedAction('edit', { onClick: edit }, t), ...(contactId ? [] : [settings, note])],
        [isBaseDataOpen ? undefined : arrange],
      ]}
    />
  )
}

/** Browses through the records that were selected together. After the last comes the first. */
function FilePagination() {
  const t = useT()
  const { type, id, contactId } = useFilePage()
  const [query] = usePageQuery()
  const navigate = useTenantNavigate()
  const isWide = useIsScreenFrom('md')
  const ids = query.getAll('ids')
  // The ids in the address are text, so the number is converted first. If the open record is not
  // among them, the result is -1 and browsing is not offered.
  const page = ids.indexOf(String(id))
  const isShown = ids.length > 1 && page >= 0 && !contactId
  const go = (step: number) => {
    // A copy of all parameters, because the ids have to travel along to the next record.
    const next = new URLSearchParams(query)
    // The filters of a record contain its contacts, so they do not apply to the next one.
    next.delete('settings')
    // Adding the length keeps the index from becoming negative. With three ids, a step back from
    // the first gives (0 - 1 + 3) % 3 = 2, the last one. The history entry is replaced, so Back
    // does not lead through each record that was passed.
    navigate(`/${sections[type].segment}/${ids[(page + step + ids.length) % ids.length]}?${next}`, { replace: true })
  }
  // This must stay above the return below, since a hook may not be skipped. While browsing is not
  // offered, the empty object leaves the arrow keys alone.
  usePageKeys(isShown ? { ArrowLeft: () => go(-1), ArrowRight: () => go(1) } : {})
  if (!isShown) return null
  return (
    <span className={css.pagination}>
      <IconButtonWithTooltip icon={<ChevronLeft size={20} />} tooltip={t('COMMON.PREVIOUS')} onClick={() => go(-1)} />
      {isWide && `${page + 1} / ${ids.length}`}
      <IconButtonWithTooltip icon={<ChevronRight size={20} />} tooltip={t('COMMON.NEXT')} onClick={() => go(1)} />
    </span>
  )
}
