import { DateTime } from 'luxon'
import { useMemo, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { together } from '../../data/answers.ts'
import { useAppointmentsToday } from '../../data/appointmentsToday.ts'
import { applyMailboxFolderVisibility, mailboxFields } from '../../data/mailboxFolders.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useVacationEntitlement } from '../../data/vacationEntitlement.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { textOf, useT } from '../../i18n/texts.ts'
import { useToday } from '../../lib/useToday.ts'
import { buildListPrefilter, listLink } from '../../tables/listSettings.ts'
import { NavigationPopover } from '../../ui/stack/NavigationPopover.tsx'
import { BirthdayList } from './BirthdayList.tsx'
import { useUpcomingBirthdays } from './birthdays.ts'
import { CountRow, RelevantRow, Value } from './RelevantRow.tsx'

/** The requests of the widget are sent in one batch. */
const counted = { live: true, first: true, batch: 'relevant', data: { id: null } } as const

const todayAndPast = { value: { startDate: 'todayAndPast', endDate: null } }
const statuses = (group: 'TASK_STATUS' | 'TICKET_STATUS', ...ids: string[]) => ({
  value: ids.map((id) => ({ id, name: textOf(group, id) })),
})

/** The current user in the form of request conditions and list filters. */
function useMe() {
  const { benutzerCode: id = 0, displayName, supplierCode = 0 } = useUser() ?? {}
  return { id, supplierCode, displayName, chosen: { value: [{ id: String(id), displayName }] } }
}

const useEndOfToday = () => DateTime.fromISO(useToday()).endOf('day')

export function Tasks() {
  const { id, chosen } = useMe()
  const tasks = useDataProvider(
    {
      ...counted,
      entity: 'task',
      filter: [
        { status: { $nin: ['ERLEDIGT', 'ZURUECK_GESTELLT'] } },
        { date: { $lte: useEndOfToday().toISO() } },
        { userId: { $eq: id } },
      ],
    },
    1,
  )
  const status = statuses('TASK_STATUS', 'OFFEN', 'IN_BEARBEITUNG', 'WARTET')
  const settings = buildListPrefilter('task', { date: todayAndPast, status, user: chosen })
  return <CountRow label="COMMON.TASK_plural" of={tasks} href={listLink('task', settings!)} />
}

export function Appointments() {
  const appointments = useAppointmentsToday(useMe().id)
  return (
    <CountRow label="COMMON.APPOINTMENT_plural" of={appointments} href="/more/calendar" unit="COMMON.TODAY.LOWER" />
  )
}

/** Tickets have a separate status for the first and the second editor. */
function useTickets(place: 1 | 2) {
  const { id, chosen } = useMe()
  const status = `status${place}` as const
  const editor = `editor${place}.id` as const
  const tickets = useDataProvider(
    {
      ...counted,
      untyped: true,
      entity: 'ticket',
      filter: [
        { [status]: { $nin: ['ERLEDIGT', 'ZURUECKGESTELLT'] } },
        { [editor]: { $eq: id } },
        { followUpDate: { $lte: useEndOfToday().toISO() } },
      ],
    },
    1,
  )
  const filter = [
    { id: status, ...statuses('TICKET_STATUS', 'OFFEN', 'IN_BEARBEITUNG') },
    { id: editor, ...chosen },
    { id: 'followUpDate', ...todayAndPast },
  ]
  return { ...tickets, href: listLink('ticket', { filter }) }
}

export function Tickets() {
  const t = useT()
  const both = [useTickets(1), useTickets(2)] as const
  const some = both.filter(({ total }) => total > 0)
  return (
    <RelevantRow label="COMMON.TICKET_plural" of={together(...both)}>
      {some.length ? (
        some.flatMap(({ total, href }, index) => [
          index > 0 && '\u00a0|\u00a0',
          <Value key={href} href={href}>
            {total} {t('COMMON.OPEN')}
          </Value>,
        ])
      ) : (
        <Value isNone href={both[0].href}>
          {t('COMMON.NONE_AVAILABLE')}
        </Value>
      )}
    </RelevantRow>
  )
}

export function ProjectTime() {
  const t = useT()
  const today = useToday()
  const days = useDataProvider({
    ...counted,
    live: ['timeTracking'],
    entity: 'timeTrackingOverviewItem',
    operationName: 'GetTimeTrackingOverview',
    data: { date: null, trackedTime: null },
    vars: { from: today, to: today, userCode: useMe().id },
  })
  const hours = formatNumber((days.data[0]?.trackedTime ?? 0) / 60, { minimum: 0, maximum: 1 })
  const tab = useSetting(SettingsCatalogue.timeTrackingTab())
  return (
    <RelevantRow label="COMMON.PROJECTTIME" of={days}>
      <Value href="/more/timetracking" onClick={() => void tab.set('projectTime')}>
        {t('RELEVANT.PROJECT.TIME.HOURS_TRACKED', { hours })}
      </Value>
    </RelevantRow>
  )
}

export function Vacation() {
  const t = useT()
  const year = DateTime.fromISO(useToday()).year
  const { stats, ...answer } = useVacationEntitlement({ userId: useMe().id, years: [year] })
  return (
    <RelevantRow label="COMMON.VACATION" of={answer}>
      <Value href="/more/vacation">
        {formatNumber(stats[0]?.remaining, { minimum: 0 })} {t('COMMON.DAYS_REMAINING')} {t('COMMON.FOR')} {year}
      </Value>
    </RelevantRow>
  )
}

export function Opportunities() {
  const { id, chosen } = useMe()
  const opportunities = useDataProvider(
    { ...counted, entity: 'salesOpportunities', filter: [{ status: { $eq: 'ACTIVE' } }, { 'user2.id': { $eq: id } }] },
    1,
  )
  const active = { id: 'ACTIVE', name: textOf('COMMON.SALESOPPORTUNITIES', 'ACTIVE') }
  const filter = [
    { id: 'status', value: [active] },
    { id: 'user2.id', ...chosen },
  ]
  return (
    <CountRow
      label="COMMON.SALESOPPORTUNITIES_plural"
      of={opportunities}
      href={listLink('salesOpportunities', { filter })}
    />
  )
}

export function Birthdays() {
  const t = useT()
  const today = useToday()
  const { birthdays, ...answer } = useUpcomingBirthdays()
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const view = useMemo(
    () => ({ title: t('COMMON.BIRTHDAY_PLURAL'), view: <BirthdayList birthdays={birthdays} /> }),
    [t, birthdays],
  )
  const countOf = (days: typeof birthdays) => days.reduce((sum, { people }) => sum + people.length, 0)
  const ofToday = countOf(birthdays.filter(({ day }) => day === today))
  return (
    <RelevantRow label="COMMON.BIRTHDAY_PLURAL" of={answer}>
      {birthdays.length ? (
        <Value onClick={({ currentTarget }) => setAnchor(currentTarget)}>
          {t(ofToday ? 'BIRTHDAYS_today' : 'BIRTHDAYS_soon', { count: ofToday || countOf(birthdays) })}
        </Value>
      ) : (
        t('BIRTHDAYS.NONE')
      )}
      <NavigationPopover
        open={!!anchor}
        anchorEl={anchor}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        transformOrigin={{ vertical: 'top', horizontal: 'left' }}
        onClose={() => setAnchor(null)}
        initialView={view}
      />
    </RelevantRow>
  )
}

export function UnreadMails() {
  const t = useT()
  const mailboxes = useDataProvider({
    live: true,
    // Not batched, because the server queries the mailboxes, which takes long.
    batch: false,
    entity: 'mailbox',
    data: mailboxFields,
    operationName: 'GetMailboxes',
  })
  const visibility = useSetting(SettingsCatalogue.mailboxFolderVisibility()).value
  const folders = applyMailboxFolderVisibility(mailboxes.data, visibility).flatMap(({ folder }) => folder ?? [])
  const count = folders.reduce((sum, folder) => sum + (folder.isVisible ? (folder.unreadItemsCount ?? 0) : 0), 0)
  const end = useEndOfToday()
  const filter = [
    { id: 'status', value: [{ id: 'NOT_YET_ASSIGNED', name: textOf('MAIL_ASSIGN_STATUS', 'NOT_YET_ASSIGNED') }] },
    { id: 'date', value: { startDate: end.minus({ weeks: 1 }).toISO(), endDate: end.toISO() } },
  ]
  return (
    <RelevantRow label="LIST.MAILBOXCONTENT.INBOX" of={mailboxes}>
      <Value href={listLink('mailboxContent', { filter })} isNone={!count}>
        {!mailboxes.data.length
          ? t('COMMON.NO_MAILBOXES_LINKED')
          : count
            ? t('LIST.MAILBOXCONTENT.UNREAD_INCOMING_EMAILS', { count })
            : t('LIST.MAILBOXCONTENT.NONE_UNREAD')}
      </Value>
    </RelevantRow>
  )
}

export function TravelReceipts() {
  const { supplierCode, displayName } = useMe()
  const receipts = useDataProvider(
    {
      ...counted,
      entity: 'travelReceipts',
      filter: [
        { 'travelExpenses.closedByuserid': { $eq: 0 } },
        { 'travelExpenses.businessPartner.id': { $eq: supplierCode } },
      ],
      skip: !supplierCode,
    },
    1,
  )
  const filter = [
    { id: 'travelExpenses.closedByuserid', value: { value: 'parked', filterType: 'TravelReceiptStatus' } },
    { id: 'travelExpenses.businessPartner.data.id', value: [{ id: String(supplierCode), displayName }] },
  ]
  const answer = { ...receipts, pending: receipts.pending && !!supplierCode }
  return <CountRow label="COMMON.TRAVELRECEIPTS_plural" of={answer} href={listLink('travelReceipts', { filter })} />
}
