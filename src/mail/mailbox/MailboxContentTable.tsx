import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { useLocation, useSearchParams } from 'react-router'
import type { MailAssignStatus } from '../../data/enums.ts'
import { useEntityEvents } from '../../data/events.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useLastDefined } from '../../lib/useLastDefined.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { TableRecord } from '../../tables/columns.ts'
import type { TableInstance } from '../../tables/grid/types.ts'
import { neighbour } from '../../tables/grid/useRowEvents.ts'
import { TableContext, useTableInputs, useTableValue } from '../../tables/grid/useTable.tsx'
import { cardColumns } from '../../tables/listColumns.ts'
import { settingsIn } from '../../tables/listSettings.ts'
import { ListAddress, useListTable } from '../../tables/listTable.tsx'
import { useColumnLayoutSettings } from '../../tables/useColumnLayoutSettings.ts'
import { useSearchedSelection } from '../../tables/useListSelection.ts'
import { CustomActionIcons, offeredActions } from '../../tables/view/customActions.tsx'
import { PhonePreview } from '../../tables/view/SelectionPreview.tsx'
import { Table } from '../../tables/view/Table.tsx'
import { useTableLayout } from '../../tables/view/tableLayout.ts'
import type { CustomAction } from '../../tables/view/types.ts'
import type { ListProps } from '../../ui/screens/screens.tsx'
import { readMailboxContentFilters, withUnassignedOnly } from './filters.ts'
import type { SelectedMailboxFolder } from './folders.ts'
import { list, sentList } from './list.ts'
import { MailboxContentPreview } from './MailboxContentPreview.tsx'
import { MailboxesContext, MailboxSidebar, MobileMailboxSidebar } from './MailboxSidebar.tsx'
import { isAssigned, type MailboxContent, mailboxContentFields } from './mailboxContent.ts'
import {
  type MailboxContentManager,
  MailboxContentManagerContextProvider,
  useMailboxContentManager,
} from './manager.tsx'
import { useMailActions } from './useMailActions.tsx'
import { useChosenFolder, useMailboxes } from './useMailboxes.ts'

/** The mails of the linked mailboxes, which can be filed with one click. */
export function MailboxContentTable({ isPage = false }: ListProps) {
  return useUnassignedAtFirst(isPage) && <Mailboxes isPage={isPage} />
}

/** Each visit starts with the unassigned mails, whatever other filters the address contains. */
function useUnassignedAtFirst(isPage: boolean) {
  const { key } = useLocation()
  const [openedAt] = useState(key)
  const [query, setQuery] = useSearchParams()
  const [next] = useState(() => withUnassignedOnly(settingsIn(query)))
  useEffect(() => {
    if (isPage && key === openedAt)
      setQuery(
        (before) => {
          const after = new URLSearchParams(before)
          after.set('settings', next)
          return after
        },
        { replace: true },
      )
  }, [isPage, key, openedAt, next, setQuery])
  return !isPage || key !== openedAt
}

function Mailboxes({ isPage }: { isPage: boolean }) {
  const table = useListTable({ list, entity: 'mailboxContent', isPage })
  const { mailboxes, countRead, ...look } = useMailboxes()
  const { chosen, isSent, choose } = useChosenFolder(mailboxes)
  const filters = readMailboxContentFilters(useTableValue(({ state }) => state.filters, table))
  const answer = useMails(chosen, filters)
  useEntityEvents(({ entity }) => {
    if (entity === 'incomingMailBlockedSender') void answer.refetch()
  })
  const grid = useRef<HTMLDivElement>(null)
  const goOn = useNextSelected(table, filters.filterStatus, grid)
  const manager = useMailboxContentManager(answer.data, chosen, countRead, goOn)
  const { mails, total, visible } = useShownMails(table, manager.mails, answer, filters.filterStatus)
  const [layout] = useTableLayout()
  const { columns } = isSent ? sentList : list
  useTableInputs(table, {
    mode: 'server',
    columns: useMemo(() => (layout === 'cards' ? cardColumns(card, columns) : columns), [layout, columns]),
    listColumns: columns,
    data: mails,
    pending: answer.pending,
    // This is an upper limit, because mails that have not loaded yet may not match the search.
    total: answer.total - answer.data.length + mails.length,
    loadRows: answer.fetchMore,
    ...useColumnLayoutSettings({ layout, entityType: 'mailboxContent' }),
  })

  useSearchedSelection(table, !answer.pending)
  const selectedRows = useTableValue((table) => table.selectedFlatRows, table)
  const selected = selectedRows.map(({ original }) => original as MailboxContent)
  useReadWhenLeft(selected, manager)
  const actions = useMailActions(manager, selected)
  const isLooking = look.pending && !mailboxes.length
  const folders = useMemo(() => {
    const onSelect: typeof choose = (...folder) => {
      // Another folder begins with its newest mail.
      grid.current?.scrollTo({ top: 0 })
      return choose(...folder)
    }
    return { mailboxes, pending: isLooking, selected: chosen, onSelect }
  }, [mailboxes, isLooking, chosen, choose])
  // The mails cannot be requested without the mailboxes, so their failure comes first.
  const { failed, refetch } = look.failed && !mailboxes.length ? look : answer
  return (
    <MailboxesContext value={folders}>
      <MailboxContentManagerContextProvider value={manager}>
        <TableContext value={table}>
          {isPage && <ListAddress list={list} entity="mailboxContent" />}
          {!useIsScreenFrom('md') && <MobileMailboxSidebar />}
          <Table
            scrollRef={grid}
            layout={layout}
            cardConfig={card}
            total={total}
            visible={visible}
            failed={failed}
            refused={filters.refused}
            refetch={refetch}
            pending={answer.pending || manager.isRunning || isLooking}
            noRowsRenderer={isLooking || failed || mailboxes.length ? undefined : <NoMailbox />}
            prepareRowDisplayModifiers={lookOf}
            noLockableEntity
            onRowDoubleClick={nothingToOpen}
            actions={{
              resetColumns: table.resetColumns,
              groupingEnabled: false,
              custom: { left: actions },
            }}
            areas={{ left: sidebar, right: usePreview(table, actions) }}
          />
        </TableContext>
      </MailboxContentManagerContextProvider>
    </MailboxesContext>
  )
}

const sidebar = { content: <MailboxSidebar /> }
const nothingToOpen = () => true

function NoMailbox() {
  const t = useT()
  return <p role="status">{t('COMMON.NO_MAILBOXES_LINKED')}</p>
}

/** The preview of a selected mail. On a phone it covers the list, so it stays closed while the user selects several. */
function usePreview(table: TableInstance, actions: CustomAction[]) {
  const mail = useTableValue(({ shownRow }) => shownRow, table)?.original as MailboxContent | undefined
  const selected = useTableValue(({ selectedFlatRows }) => selectedFlatRows.length, table)
  const isSelecting = useTableValue(({ state }) => state.underPressSelect, table)
  const isPhone = !useIsScreenFrom('sm')
  if (!mail || (isPhone && isSelecting)) return undefined
  const onClose = () => table.setSelectedRows([])
  const next = table.rows[neighbour(table.rows, mail, 1) ?? -1]?.original as MailboxContent | undefined
  // On large screens, the most important action is missing here: it has a button below the contact and the project.
  const onDesk = !isPhone && offeredActions(actions, selected, 'toolbar').filter(({ strong }) => !strong)
  const buttons = onDesk && <CustomActionIcons actions={onDesk} />
  const preview = <MailboxContentPreview mailboxContent={mail} next={next} onCloseClicked={onClose} actions={buttons} />
  // On phones, the most important action is at the right end, near the thumb.
  const onPhone = offeredActions(actions, 1, 'mobile').toReversed()
  const content = isPhone ? (
    <PhonePreview
      foot={
        <>
          <CustomActionIcons actions={onPhone} />
          {/* No other action takes the place of the missing one: the thumb is still there. */}
          {!onPhone.at(-1)?.strong && <span />}
        </>
      }
    >
      {preview}
    </PhonePreview>
  ) : (
    preview
  )
  return { content, onClose }
}

/**
 * The mails of a folder. The rows of the previous folder must not stay visible while loading, because filing them would
 * use the wrong folder.
 */
function useMails(folder: SelectedMailboxFolder | null, filters: ReturnType<typeof readMailboxContentFilters>) {
  const answer = useDataProvider(
    {
      live: true,
      batch: false,
      entity: 'mailboxContent',
      operationName: 'GetMailboxContents',
      data: mailboxContentFields,
      vars: {
        mailboxId: folder?.mailbox,
        folderId: folder?.folder,
        dateFrom: filters.startDate,
        dateTo: filters.endDate,
        filterStatus: filters.filterStatus,
      },
      skip: !folder || !!filters.refused,
    },
    PAGE_SIZE,
  )
  const answered = useLastDefined(answer.pending || answer.failed ? undefined : folder)
  const isOfFolder = answered?.mailbox === folder?.mailbox && answered?.folder === folder?.folder
  // The type of a request cannot express lists of several kinds, such as the possible senders.
  const data = answer.data as unknown as (MailboxContent | null)[]
  return isOfFolder ? { ...answer, data } : { ...answer, data: none, total: 0 }
}
const none: never[] = []
const PAGE_SIZE = 30

type Answer = ReturnType<typeof useMails>

/**
 * The visible mails. The server has no text search for them, so further mails load until the results fill the screen.
 * Mails that no longer match the status filter after an action are hidden.
 */
function useShownMails(
  table: TableInstance,
  all: readonly (MailboxContent | null)[],
  { total, visible: load }: Answer,
  statuses: MailAssignStatus[] | null,
) {
  const search = useTableValue(({ state }) => state.searchFilterText, table)
    .trim()
    .toLowerCase()
  const status = statuses?.join()
  const shown = useMemo(() => {
    const isShown = ({ assignStatus, title }: MailboxContent) =>
      (!status || status.split(',').includes(assignStatus ?? '')) && (title ?? '').toLowerCase().includes(search)
    return all.flatMap((mail, place) => (mail && isShown(mail) ? [{ mail, place }] : []))
  }, [all, status, search])
  const mails = useMemo(() => shown.map(({ mail }) => mail), [shown])
  const visible = useCallback(
    (first: number, last: number) => {
      const placeOf = (index: number) => shown[index]?.place ?? all.length
      load(placeOf(first), placeOf(last))
    },
    [shown, all.length, load],
  )
  return { mails, total: mails.length + Math.min(ROWS_AHEAD, total - all.length), visible }
}
/** The number of rows that are added after the loaded ones, so that the user can scroll on. */
const ROWS_AHEAD = 3

const card = list.card!

const lookOf = (mail: TableRecord) => ({
  isUnread: mail.isRead === false,
  isShade1: isAssigned(mail as MailboxContent),
  isStruckThrough: mail.assignStatus === 'ITEM_IGNORED',
})

/** Selects the next mail when the selected one disappears from the list. */
function useNextSelected(
  table: TableInstance,
  statuses: MailAssignStatus[] | null,
  grid: RefObject<HTMLElement | null>,
) {
  const shown = useLatest(statuses)
  return useCallback(
    (mail: MailboxContent, status?: MailAssignStatus | null) => {
      // The clicked button disappears with its mail, so the list needs the focus.
      const focused = document.activeElement
      if (focused === document.body || grid.current?.contains(focused)) grid.current?.focus({ preventScroll: true })
      const [selected, ...others] = Object.keys(table.state.selectedRowIds)
      const stays = status && (!shown.current || shown.current.includes(status))
      if (selected !== mail.id || others.length || stays) return
      const next = neighbour(table.rows, mail, 1) ?? neighbour(table.rows, mail, -1)
      table.setSelectedRows(next === undefined ? [] : [table.rows[next]!.id])
    },
    [table, shown, grid],
  )
}

/**
 * Marks a mail as read when the user leaves it, but not when they select further ones. Uses the folder of the mail,
 * even if another folder is open by then.
 */
function useReadWhenLeft(selected: readonly MailboxContent[], { markRead }: MailboxContentManager) {
  const last = useRef<{ mail: MailboxContent; markRead: MailboxContentManager['markRead'] }>(undefined)
  const mail = selected.length === 1 ? selected[0] : undefined
  const isSeveral = selected.length > 1
  useEffect(() => {
    const left = last.current
    if (left?.mail.isRead === false && !isSeveral && left.mail.id !== mail?.id) left.markRead(left.mail).catch(() => {})
    last.current = mail && { mail, markRead }
  }, [mail, isSeveral, markRead])
}
