/*
 * Shows the shared note of a customer, supplier or project as a movable sheet on which it can be
 * read, edited and deleted. The stored note comes from the page context, while unsaved text is
 * kept separately under a key for the record, so several components can read it. Typing updates
 * the kept text. Saving first asks whether the stored note may be replaced, then writes it and
 * clears the kept text. While there are changes, an objection is registered that makes the user
 * decide before leaving.
 */
import { Clock3, Save } from 'lucide-react'
import { type CSSProperties, type PointerEvent, useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useTenant, withTenantPath } from '../../core/tenant.tsx'
import { useDataMutation } from '../../data/save.ts'
import { formatDateTime } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { isCtrlEnter } from '../../lib/keys.ts'
import { tellGone } from '../../masks/preview/unsentChanges.tsx'
import { useMayReplace } from '../../masks/saving/useMayReplace.ts'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { useResizeObserver } from '../../ui/look/useResizeObserver.ts'
import { setObjection, useKeptInput } from '../../ui/stack/leaving.ts'
import { UnsavedChangesDialog } from '../../ui/stack/UnsavedChangesDialog.tsx'
import { type PostIt, postItFields, useFilePage } from '../filePageContext.ts'
import css from './YellowNote.module.css'

/** A note for everyone who opens this page. The user can move it. */
export function YellowNote() {
  // Undefined means that the note is still loading, null that there is none. Null lets the sheet
  // open with an empty editor.
  const { note, isNoteOpen } = useFilePage()
  // Begun text opens the sheet even if isNoteOpen is false, so unsaved input does not stay hidden.
  const { typed } = useBegunText()
  // Waits for the stored note, so that it is not overwritten.
  return (isNoteOpen || typed !== undefined) && note !== undefined && <Paper />
}

/** Shows the unsaved text of a customer, supplier or project that a colleague has deleted, so that it can be copied. */
export function LostNote() {
  const { typed, keep } = useBegunText()
  const tell = useEffectEvent(() => {
    if (!typed) return
    tellGone({ typed })
    // Clears the kept text once it has been handed over, so that it is not shown again at the next
    // mount.
    keep(undefined, '')
  })
  // Runs on mount only. The effect event still reads the current text without being a dependency.
  useEffect(() => tell(), [])
  return null
}

function Paper() {
  const t = useT()
  const { type: entity, id, note: known, openNote, mayEdit } = useFilePage()
  const confirmDelete = useConfirmDelete()
  const { write, remove } = useNoteMutations()
  const mayReplace = useMayReplace(
    { entity, data: { id: null, postIt: postItFields }, filter: [{ id: { $eq: id } }] },
    ({ postIt }) => postIt?.body,
    { mustExist: true },
  )
  const place = usePlace()
  const { typed, from, keep } = useBegunText()
  // Blocks a second save and makes the text read-only while the first one runs.
  const [isBusy, setBusy] = useState(false)
  // Shows the saved note until the page has reloaded it.
  const [written, setWritten] = useState<{ note: PostIt; over: typeof known }>()
  // The saved note applies as long as the page still holds the same object as at the time of
  // saving. As soon as another one arrives, that one wins.
  if (written && written.over !== known) setWritten(undefined)
  const note = written?.note ?? known
  // Without a note the editor opens at once. With one, editing begins when the edit button puts
  // the current text into the kept input.
  const isEditing = mayEdit && (!note || typed !== undefined)
  const text = typed ?? note?.body ?? ''
  // The starting text is fixed at the first call and passed on unchanged afterwards. A note
  // reloaded during typing therefore does not shift the basis of the comparison.
  const type = (next: string | undefined) => keep(next, from ?? note?.body ?? '')

  // Spaces at the ends do not count: "Call back " against "Call back" is no change, so closing
  // asks nothing.
  const isChanged = text.trim() !== (from ?? note?.body ?? '').trim()
  const mayDiscard = useDiscardQuestion(isChanged, () => type(undefined))
  const close = async () => {
    if (isChanged && !(await mayDiscard())) return
    type(undefined)
    openNote(false)
  }

  const save = async () => {
    setBusy(true)
    // Passes the text from which the user began, so that it can be compared with what is stored by
    // now. If the user declines or writing fails, the typed text stays in the editor.
    const saved = (await mayReplace(from ?? '', text)) ? await write(text) : undefined
    setBusy(false)
    if (!saved) return
    setWritten({ note: saved.postIt, over: known })
    // The sheet may have been visible only because of the begun text. Without this it would vanish
    // when that text is cleared in the next step.
    openNote(true)
    type(undefined)
  }
  const askToRemove = async () => {
    const isSure = await confirmDelete({
      title: t('FILE.YELLOW_NOTE.DELETE_TITLE'),
      description: t('FILE.YELLOW_NOTE.DELETE_DESCRIPTION'),
    })
    // If the deletion fails, the note stays open.
    if (isSure && (await remove())) openNote(false)
  }
  return (
    <section
      data-yellow
      className={css.note}
      aria-label={t('FILE.YELLOW_NOTE.TITLE')}
      ref={place.ref}
      style={place.style}
    >
      <header {...place.handle}>
        <strong>{t('FILE.YELLOW_NOTE.TITLE')}</strong>
        {isEditing ? (
          <IconButtonWithTooltip
            icon={<Save size={20} />}
            tooltip={t('COMMON.SAVE')}
            disabled={isBusy || !text.trim()}
            onClick={() => void save()}
          />
        ) : (
          <>
            <ActionIconButton action="edit" disabled={!mayEdit} onClick={() => type(text)} />
            <ActionIconButton action="remove" disabled={!mayEdit} onClick={() => void askToRemove()} />
          </>
        )}
        <CloseButton quiet={false} onClick={() => void close()} />
      </header>
      {isEditing ? (
        <textarea
          // biome-ignore lint/a11y/noAutofocus: the user has just opened the editor
          autoFocus
          aria-label={t('FILE.YELLOW_NOTE.TITLE')}
          readOnly={isBusy}
          value={text}
          onChange={({ target }) => type(target.value)}
          onKeyDown={(event) => {
            // The shortcut bypasses the save button, so it has to repeat the conditions under
            // which that button is enabled.
            if (isCtrlEnter(event) && text.trim() && !isBusy) void save()
          }}
        />
      ) : (
        <p>{text}</p>
      )}
      <footer>
        {note?.date && (
          <>
            <Clock3 size={16} aria-hidden />
            {[formatDateTime(note.date, 'DATE_SIMPLE_4YEAR'), note.user?.displayName].filter(Boolean).join(' | ')}
          </>
        )}
      </footer>
    </section>
  )
}

/**
 * The unsaved text of the note, and the stored text from which the user began. Both survive when the page is
 * drawn anew, for example after signing in again, and are undefined if the user is not editing.
 */
function useBegunText() {
  const { type: entity, id } = useFilePage()
  // The key contains type and id, since a customer and a supplier can have the same id.
  const { input, keep } = useKeptInput<{ typed: string; from: string }>(`yellow note on ${entity} ${id}`, true)
  return {
    ...input,
    // The last argument is true only for non-empty text that differs from the start. Pressing the
    // edit button passes two equal texts and so gives false.
    keep: (typed: string | undefined, from: string) =>
      keep(typed === undefined ? undefined : { typed, from }, !!typed && typed !== from),
  }
}

/**
 * Returns the question whether to discard the unsaved text. The user also has to answer it before they leave the page.
 */
function useDiscardQuestion(isChanged: boolean, onDiscard: () => void) {
  const id = useId()
  const { open, close } = useDialogs()
  const { activeTenant } = useTenant()
  const page = withTenantPath(useFilePage().path, activeTenant)
  // The promise settles when the dialog is answered: true to discard, false to go on editing.
  // Clearing the text is left to the caller.
  const mayDiscard = () =>
    new Promise<boolean>((answer) => {
      const question = open(UnsavedChangesDialog, {
        onAnswer: (discards) => {
          close(question.id)
          answer(discards)
        },
      })
    })
  // As an effect event it calls the latest onDiscard, without the objection being registered anew
  // at each key press.
  const mayLeave = useEffectEvent(async () => {
    const discards = await mayDiscard()
    if (discards) onDiscard()
    return discards
  })
  // The objection exists only while there are changes. Saving, discarding or unmounting withdraws
  // it under the same id.
  useEffect(() => {
    if (!isChanged) return
    setObjection(id, () => mayLeave(), page)
    return () => setObjection(id, null)
  }, [isChanged, id, page])
  return mayDiscard
}

/** Both functions return the stored note, or undefined on failure. */
function useNoteMutations() {
  const { type: entity, id } = useFilePage()
  const [save] = useDataMutation({
    untyped: true,
    entity,
    responseData: { id: null, postIt: postItFields },
  })
  // The note is written as a relation of its owner: the record itself is sent with nothing but its
  // id.
  const change = async (postIt: { set: { body: string } } | { delete: true }) =>
    (await save({ id }, { relations: { postIt } })).saved
  return { write: (body: string) => change({ set: { body } }), remove: () => change({ delete: true }) }
}

/**
 * The position of the note, which is the same on all pages. On wide screens the user can drag it by its header. It
 * always stays inside the page.
 */
function usePlace() {
  const stored = useSetting(SettingsCatalogue.yellowNotePosition())
  const ref = useRef<HTMLElement>(null)
  // The height depends on the text, so it is measured. The lower limit of the position needs it.
  const [height, setHeight] = useState(0)
  useResizeObserver(ref, ({ target }) => setHeight((target as HTMLElement).offsetHeight))
  // The distance from the pointer to the corner of the note. Gripped at x 350 with the note at
  // 300, it is 50; moving to 420 then puts the note at 370 instead of jumping to the pointer.
  const grip = useRef({ x: 0, y: 0 })
  // Set only during a drag, when it takes precedence over the stored position.
  const [carried, carry] = useState<{ x: number; y: number }>()
  const isWide = useIsScreenFrom('lg')
  const place = carried ?? stored.value

  const drop = () => {
    // A press without movement stores nothing.
    if (!carried) return
    // Reads the position actually shown, because the carried one may lie outside the page. Carried
    // to x -40, the note stands at 0, and 0 is stored.
    const { offsetLeft: x, offsetTop: y } = ref.current!
    void stored.set({ x, y })
    carry(undefined)
  }
  const handle = {
    'data-carried': carried ? '' : undefined,
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      // Capturing the pointer here would take the click away from the buttons in the header.
      if ((event.target as Element).closest('button')) return
      const { offsetLeft, offsetTop } = ref.current!
      grip.current = { x: event.clientX - offsetLeft, y: event.clientY - offsetTop }
      event.currentTarget.setPointerCapture(event.pointerId)
    },
    onPointerMove: ({ currentTarget, pointerId, clientX, clientY }: PointerEvent<HTMLElement>) => {
      // Move events also arrive when the pointer merely hovers. The capture tells that a drag is
      // under way.
      if (currentTarget.hasPointerCapture(pointerId))
        carry({ x: clientX - grip.current.x, y: clientY - grip.current.y })
    },
    onPointerUp: drop,
    onPointerCancel: drop,
  }
  // The limits are applied in CSS, so a position stored in a large window also fits a smaller one.
  // Without a position, or on narrow screens, the style sheet decides.
  const style: CSSProperties | undefined =
    isWide && place
      ? {
          left: `clamp(0px, ${place.x}px, 100% - var(--width))`,
          top: `clamp(0px, ${place.y}px, 100% - ${height}px)`,
        }
      : undefined
  return { ref, style, handle: isWide ? handle : {} }
}
