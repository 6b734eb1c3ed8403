import { ChevronRight, House, Info, LogOut, type LucideIcon, NotebookText, Palette, ShieldCheck } from 'lucide-react'
import { matchSorter } from 'match-sorter'
import { type ReactNode, useState } from 'react'
import { logoutAction, useDispatch } from '../../core/actions.ts'
import { deployment } from '../../core/deployment.ts'
import { useTenant } from '../../core/tenant.tsx'
import { useUser } from '../../core/user.tsx'
import { chooseLanguage, type Language, type TextKey, useLanguage, useT } from '../../i18n/texts.ts'
import { useIsUpright } from '../../lib/dom.ts'
import button from '../../ui/buttons/button.module.css'
import { SearchableSelectGroup } from '../../ui/fields/SearchableSelectGroup.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import text from '../../ui/look/text.module.css'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { MailAddress } from '../../ui/mail/MailAddress.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import { lazyDialog } from '../../ui/waiting/lazy.tsx'
import { MissingPart } from '../../ui/waiting/MissingPart.tsx'
import { NotificationsMenu } from '../notifications/NotificationsMenu.tsx'
import { useReleaseNotes } from '../releaseNotes/useReleaseNotes.ts'
import { AppearanceSettings } from './AppearanceSettings.tsx'
import { ChoiceGroup } from './ChoiceGroup.tsx'
import { HomeScreenSettings } from './HomeScreenSettings.tsx'
import { MfaSettings } from './MfaSettings.tsx'
import { ReferralBanner } from './ReferralBanner.tsx'
import css from './UserMenu.module.css'

/** The menu of the signed-in user. It is the first view of a stack and opens the others there. */
export function UserMenu() {
  const { close } = useHistoryStack()
  const isUpright = useIsUpright()
  const notifications = <NotificationsMenu className={css.notifications} onClose={() => void close()} />
  return (
    <div className={css.menu}>
      <Identity />
      <div className={css.choices}>
        <TenantSwitch />
        <LanguageSwitch />
      </div>
      {isUpright && notifications}
      <SettingsEntries />
      <SupportEntries />
      {/* In landscape, they would fill the screen above the settings. */}
      {!isUpright && notifications}
      {deployment.referralAddress && <ReferralBanner address={deployment.referralAddress} />}
    </div>
  )
}

function Identity() {
  const t = useT()
  const user = useUser()
  const dispatch = useDispatch()
  return (
    <header className={css.identity}>
      <UserAvatar userId={user?.benutzerCode} size="xl" />
      <div className={css.names}>
        <h2 className={`${text.heading4} ${text.ellipsis}`}>{`${user?.firstName ?? ''} ${user?.lastName ?? ''}`}</h2>
        <p className={`${text.muted} ${css.address}`}>{user?.email && <MailAddress address={user.email} />}</p>
      </div>
      <button
        type="button"
        className={button.text}
        // Ignores the second click of a double click on the button that has opened the menu in the same place.
        onClick={({ detail }) => detail < 2 && dispatch(logoutAction())}
      >
        <LogOut size={20} aria-hidden />
        {t('USER.SIGN_OUT')}
      </button>
    </header>
  )
}

function TenantSwitch() {
  const t = useT()
  const { tenants, activeTenantData, setActiveTenant } = useTenant()
  // A company without a name is shown with its number.
  const titleOf = ({ id, name }: { id: number; name: string }) => name?.trim() || t('USER.UNNAMED_TENANT', { id })
  return (
    <SearchableSelectGroup
      searchValueAsActiveInputValue={false}
      inputs={[
        {
          name: 'currentClient',
          label: t('INPUTS.CURRENT_CLIENT'),
          value: activeTenantData && titleOf(activeTenantData),
          items: tenants.map((tenant) => ({ id: String(tenant.id), title: titleOf(tenant) })),
          withUnclear: false,
        },
      ]}
      onSearch={(_, query, items) => (query ? matchSorter(items, query, { keys: ['title'] }) : items)}
      onItemSelect={(_, { id }) => setActiveTenant(Number(id))}
    />
  )
}

function LanguageSwitch() {
  const t = useT()
  const language = useLanguage()
  const [missing, setMissing] = useState<Language>()
  const choose = (next: Language) => {
    setMissing(undefined)
    chooseLanguage(next).catch(() => setMissing(next))
  }
  return (
    <>
      <ChoiceGroup
        label={t('USER.LANGUAGE')}
        value={language}
        onChange={choose}
        options={[
          { value: 'en', title: t('USER.LANGUAGE.EN') },
          { value: 'de', title: t('USER.LANGUAGE.DE') },
        ]}
      />
      {missing && <MissingPart onTryAgain={() => choose(missing)} />}
    </>
  )
}

const settings = [
  { title: 'USER.DESIGN', Icon: Palette, view: <AppearanceSettings /> },
  { title: 'USER.HOME_SCREEN', Icon: House, view: <HomeScreenSettings /> },
  { title: 'USER.SECURITY', Icon: ShieldCheck, view: <MfaSettings /> },
] satisfies { title: TextKey; Icon: LucideIcon; view: ReactNode }[]

function SettingsEntries() {
  const t = useT()
  const { go } = useHistoryStack()
  return (
    <Entries title={t('USER_MENU_SECTION.SETTINGS')}>
      {settings.map(({ title, Icon, view }) => (
        <Entry key={title} title={t(title)} Icon={Icon} leadsOn onClick={() => void go({ title: t(title), view })} />
      ))}
    </Entries>
  )
}

const DebugInfoDialog = lazyDialog(() => import('./DebugInfoDialog.tsx'), 'DebugInfoDialog')

function SupportEntries() {
  const t = useT()
  const { open, close } = useDialogs()
  const { releaseNotesFile, version, openReleaseNotesDialog } = useReleaseNotes()
  const openDebugInfo = () => {
    const { id } = open(DebugInfoDialog, { onClose: () => close(id) })
  }
  return (
    <Entries title={t('USER_MENU_SECTION.SUPPORT')}>
      <Entry
        title={t('RELEASE_NOTES.title', { version })}
        Icon={NotebookText}
        objection={releaseNotesFile ? undefined : t('COMMON.NOT_THERE_YET')}
        onClick={openReleaseNotesDialog}
      />
      <Entry title={t('DEBUG_INFO.TITLE')} Icon={Info} onClick={openDebugInfo} />
    </Entries>
  )
}

const Entries = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={css.entries}>
    <h2 className={text.heading4}>{title}</h2>
    {children}
  </section>
)

interface EntryProps {
  title: string
  Icon: LucideIcon
  /** Shows an arrow, because it opens another view in the same place. */
  leadsOn?: boolean
  /** Disables the entry and explains why. */
  objection?: string
  onClick: () => void
}

const Entry = ({ title, Icon, leadsOn, objection, onClick }: EntryProps) => (
  <button type="button" className={css.entry} disabled={!!objection} title={objection} onClick={onClick}>
    <Icon size={20} aria-hidden />
    <span>{title}</span>
    {leadsOn && <ChevronRight size={20} aria-hidden />}
  </button>
)
