/*
 * Puts together the page of one customer, supplier or project. OpenFilePage gathers the loaded
 * record, the selection, the view mode and the parameters of the address into one context value,
 * from which the header, the records and the preview work. The contact and the base data are kept
 * in the address, whereas the selected record is plain state that ends with the component. On wide
 * screens the preview stands beside the records; on smaller ones it is a dialog over them.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useParams } from 'react-router'
import { useReplicationState } from '../core/replicationState.tsx'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useCustomBackgroundsContext } from '../data/backgrounds.tsx'
import { useAreDocumentClassesKnown } from '../data/documentClasses.tsx'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { PreviewDialog } from '../ui/layers/Dialog.tsx'
import { BackgroundImage } from '../ui/look/BackgroundImage.tsx'
import page from '../ui/look/page.module.css'
import { ResizableArea } from '../ui/look/ResizableArea.tsx'
import { PageScroller, useKeptState } from '../ui/screens/keptPlaces.tsx'
import { OpenMaskProvider, useOpenMask, useOpenOverPage } from '../ui/screens/openMask.tsx'
import { EntityPreview } from '../ui/screens/screens.tsx'
import { sections } from '../ui/screens/sections.ts'
import { usePageKeys } from '../ui/screens/usePageKeys.ts'
import { ComingPart } from '../ui/waiting/Coming.tsx'
import { SharedFailure } from '../ui/waiting/FailedAlert.tsx'
import { FailureGroup } from '../ui/waiting/failures.tsx'
import { ChronoFileList } from './chronicle/ChronoFileList.tsx'
import { FileDropZones } from './drop/FileDropZones.tsx'
import { FileHeader, FileMenu, useHasFoot } from './FileHeader.tsx'
import { FileInfo } from './FileInfo.tsx'
import css from './FilePage.module.css'
import { FileReach } from './FileReach.tsx'
import { FileWays } from './FileWays.tsx'
import { type FileItem, FilePageContext, type FileType, type ShownFile, useFilePage } from './filePageContext.ts'
import { LostNote, YellowNote } from './note/YellowNote.tsx'
import { useCloseFile, useFileEvents } from './useFileEvents.ts'
import { useFileRecord } from './useFileRecord.ts'
import { useOpenRecord } from './useOpenRecord.ts'
import { usePageQuery } from './usePageQuery.ts'
import { useViewMode } from './useViewMode.ts'
import { WidgetGroups } from './WidgetGroups.tsx'

/** The page of a customer, supplier or project with all its records. */
export function FilePage({ type }: { type: FileType }) {
  // The id comes from the address as text and is converted to a number for everything below.
  const { id = '' } = useParams()
  // The key resets the selection and the note when another record opens.
  return (
    <FailureGroup key={`${type} ${id}`}>
      <OpenFilePage type={type} id={Number(id)} />
    </FailureGroup>
  )
}

function OpenFilePage({ type, id }: { type: FileType; id: number }) {
  const [query, setQuery] = usePageQuery()
  const isBaseDataOpen = query.get('activeView') === 'basedata'
  const isWide = useIsScreenFrom('lg')
  // Kept up here because the cards, the preview and the page keys all work with the same
  // selection.
  const [item, choose] = useState<FileItem>()
  /** Undefined until the user opens or closes the note. Then it is open if it has a text. */
  const [isNoteOpen, openNote] = useKeptState<boolean | undefined>('isNoteOpen', undefined)
  // Projects have no contact, so the parameter is ignored for them. A missing parameter gives 0
  // and an unreadable one NaN, and both become undefined.
  const record = useFileRecord({
    type,
    id,
    contactId: (type !== 'project' && Number(query.get('contact'))) || undefined,
  })
  const { viewMode } = useViewMode()
  // The memo keeps the context value the same until one of the listed values changes. Without it,
  // each render of this component would also render all readers of the context.
  const file = useMemo((): ShownFile => {
    // Changes one parameter of the address and keeps the others apart from the ids. An undefined
    // value removes the parameter. Only a selection on a small screen adds a history entry; other
    // changes replace the present one.
    const change = (name: string, value: string | undefined) =>
      setQuery(
        (before) => {
          // The change is made on a copy, so the parameters of the present address stay as they
          // are.
          const after = new URLSearchParams(before)
          // Selecting something ends browsing through several records.
          after.delete('ids')
          if (value) after.set(name, value)
          else after.delete(name)
          return after
        },
        // On small screens the selection replaces the list, so the browser's Back must return to it.
        value && !isWide ? { state: { isInside: true } } : { replace: true },
      )
    return {
      type,
      id,
      ...record,
      path: `/${sections[type].segment}/${id}`,
      // This id is the contact's and hides the record's id of the same name.
      chooseContact: (id) => change('contact', id ? String(id) : undefined),
      isBaseDataOpen,
      openBaseData: (isOpen) => change('activeView', isOpen ? 'basedata' : undefined),
      item,
      choose,
      viewMode,
      isNoteOpen: isNoteOpen ?? !!record.note,
      openNote,
    }
  }, [type, id, record, isBaseDataOpen, isWide, item, viewMode, isNoteOpen, openNote, setQuery])
  // The file is passed as an argument, because the context is only provided below and cannot be
  // read in this component.
  useFileEvents(file)
  return (
    <FilePageContext value={file}>
      <OpenMaskProvider onOpenMask={useOpenOverPage(file.path)}>
        <FileLayout />
      </OpenMaskProvider>
    </FilePageContext>
  )
}

function FileLayout() {
  const t = useT()
  const { isMissing, item } = useFilePage()
  const close = useCloseFile()
  const closeItem = useCloseItem()
  const { activeBackground } = useCustomBackgroundsContext()
  // Escape works in two steps: it first closes the preview, and only without a selected record
  // does it close the page.
  usePageKeys({
    Escape: item ? closeItem : close,
    ArrowDown: (event) => step(1, event),
    ArrowUp: (event) => step(-1, event),
  })
  return (
    <div className={`${page.page} ${css.page}`} data-picture={activeBackground ? '' : undefined}>
      {activeBackground && <BackgroundImage src={activeBackground.url} />}
      <FileHeader onClose={close} />
      <SharedFailure />
      {isMissing ? (
        <p className={css.missing}>
          {t('MASK.RECORD_NOT_FOUND')}
          <LostNote />
        </p>
      ) : (
        <FileBody />
      )}
    </div>
  )
}

function FileBody() {
  const t = useT()
  const { type, contactId, isBaseDataOpen, item } = useFilePage()
  const isWide = useIsScreenFrom('lg')
  const hasFoot = useHasFoot()
  // Customers and suppliers share one stored width of the side area, while projects have their
  // own.
  const kind = type === 'project' ? 'project' : 'business-partner'
  const size = useSetting(SettingsCatalogue.filePreviewSize({ fileType: kind }))
  const closeItem = useCloseItem()
  const body = useRef<HTMLDivElement>(null)
  // On small screens, a contact and the details replace the links in the same scrolling area.
  useLayoutEffect(() => {
    // A layout effect runs before the browser paints, so the new content does not flash at the old
    // scroll position.
    body.current?.scrollTo({ top: 0 })
  }, [contactId, isBaseDataOpen])
  // The records are hidden only if the base data is open on a small screen; a wide one has room
  // for both. The dialog stays mounted while it is closed, so its content needs its own check for
  // a selected record. A resize that reports no width is not stored.
  return (
    <>
      <PageScroller ref={body} className={css.body}>
        {!isWide && <FileWays />}
        {(isWide || !isBaseDataOpen) && (
          <FileDropZones className={css.work}>
            <Records />
          </FileDropZones>
        )}
        {isWide ? (
          <ResizableArea
            handles="left"
            className={css.side}
            size={size.value}
            minWidth={280}
            maxWidth="50vw"
            onResize={({ width }) => width && void size.set({ width })}
          >
            <Side />
          </ResizableArea>
        ) : (
          <PreviewDialog fullScreen aria-label={t('COMMON.PREVIEW')} open={!!item} onClose={closeItem}>
            {item && <ChosenRecord />}
          </PreviewDialog>
        )}
        <YellowNote />
      </PageScroller>
      {hasFoot && !contactId && (
        <footer className={css.foot}>
          <FileReach />
          <FileMenu />
        </footer>
      )}
    </>
  )
}

/** Selects the next or previous record of the same list. */
function step(by: 1 | -1, event: KeyboardEvent) {
  // The selection is looked up in the page itself, so this works for tiles and lists alike,
  // provided that their rows carry data-record and the selected one aria-current.
  const chosen = document.querySelector('[data-record][aria-current]')
  const next = by > 0 ? chosen?.nextElementSibling : chosen?.previousElementSibling
  // Without a selection, or at the end of a list, the key keeps its usual effect. Only direct
  // siblings count, so the selection does not jump from one card to the next.
  if (!(next instanceof HTMLElement)) return
  event.preventDefault()
  next.focus()
  // The click runs the row's own handler, so the record is chosen in the same way as with the
  // mouse. The focus set before it also scrolls the row into view.
  next.click()
}

function Records() {
  const { choose, viewMode } = useFilePage()
  const settings = useReplicationState('settings')
  const layouts = useReplicationState('layouts')
  const areClassesKnown = useAreDocumentClassesKnown()
  // On the first visit in a browser, the settings and the layout are still loading.
  if (!settings.isReady || !layouts.isReady) return <ComingPart />
  if (viewMode === 'list') return <ChronoFileList />
  // While the document classes are unknown, the placeholder is shown in addition to the widgets,
  // which are mounted already. A click on a link or button keeps the selection, as those elements
  // handle it themselves.
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape in the preview does the same
    // biome-ignore lint/a11y/noStaticElementInteractions: a click beside the records clears the selection
    <PageScroller
      name="records"
      className={css.records}
      data-coming={!areClassesKnown || undefined}
      onClick={({ target }) => !(target as Element).closest('a, button') && choose(undefined)}
    >
      {!areClassesKnown && <ComingPart />}
      <WidgetGroups />
    </PageScroller>
  )
}

/** The preview of the selected record, or the details of the customer, supplier or project. */
function Side() {
  return useFilePage().item ? <ChosenRecord /> : <FileInfo />
}

function ChosenRecord() {
  const { item } = useFilePage()
  const { handler: openMask } = useOpenMask()
  const { mayOpen } = useOpenRecord()
  // The assertion only holds because both callers check for a selected item before they render
  // this component.
  const { entity, id } = item!
  // Without the right to open this kind of record, the preview gets no handler for editing.
  const onEdit = mayOpen(entity) ? () => openMask({ entity, id }) : undefined
  return <EntityPreview entity={entity} ids={[id]} onClose={useCloseItem()} onEdit={onEdit} />
}

/** Closes the preview and clears the selection in its list, so that the same record can be selected again. */
function useCloseItem() {
  const { item, choose } = useFilePage()
  return () => {
    // The list is told first, while the item is still at hand. The function is optional: the cards
    // choose items that consist of the kind and the id alone.
    item?.release?.()
    choose(undefined)
  }
}
