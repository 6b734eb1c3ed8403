import { Clock3, Save } from 'lucide-react'
import { type CSSProperties, type PointerEvent, useRef, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useDataMutation } from '../../data/save.ts'
import { formatDateTime } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { useResizeObserver } from '../../ui/look/useResizeObserver.ts'
import { useKeptWords } from '../../ui/stack/leaving.ts'
import { type PostIt, postItFields, useFilePage } from '../filePageContext.ts'
import css from './YellowNote.module.css'

/** What everybody should know who opens this page. It lies over the page wherever the user has put it. */
export function YellowNote() {
  const { note, isNoteOpen } = useFilePage()
  const { typed } = useBegunText()
  // What is not loaded yet is not to be written over.
  return (isNoteOpen || typed !== undefined) && note !== undefined && <Paper />
}

function Paper() {
  const t = useT()
  const { note: known, openNote } = useFilePage()
  const confirmDelete = useConfirmDelete()
  const { write, remove } = useNoteMutations()
  const place = usePlace()
  const { typed, type } = useBegunText()
  const [isBusy, setBusy] = useState(false)
  // What was just saved stands until the page has heard of it.
  const [written, setWritten] = useState<{ note: PostIt; over: typeof known }>()
  if (written && written.over !== known) setWritten(undefined)
  const note = written?.note ?? known
  const isEditing = !note || typed !== undefined
  const text = typed ?? note?.body ?? ''

  const save = async () => {
    setBusy(true)
    const saved = await write(text)
    setBusy(false)
    if (!saved) return
    setWritten({ note: saved.postIt, over: known })
    openNote(true)
    type(undefined)
  }
  const askToRemove = async () => {
    const isSure = await confirmDelete({
      title: t('FILE.YELLOW_NOTE.DELETE_TITLE'),
      description: t('FILE.YELLOW_NOTE.DELETE_DESCRIPTION'),
    })
    if (isSure && (await remove())) openNote(false)
  }
  return (
    <section className={css.note} aria-label={t('FILE.YELLOW_NOTE.TITLE')} ref={place.ref} style={place.style}>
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
            <ActionIconButton action="edit" onClick={() => type(note.body ?? '')} />
            <ActionIconButton action="remove" onClick={() => void askToRemove()} />
          </>
        )}
        <CloseButton
          quiet={false}
          onClick={() => {
            type(undefined)
            openNote(false)
          }}
        />
      </header>
      {isEditing ? (
        <textarea
          // biome-ignore lint/a11y/noAutofocus: somebody has just asked to write
          autoFocus
          aria-label={t('FILE.YELLOW_NOTE.TITLE')}
          readOnly={isBusy}
          value={text}
          onChange={({ target }) => type(target.value)}
        />
      ) : (
        <p>{note.body}</p>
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

/** What somebody has begun to write on this file, also before he went to another page. Undefined while nobody writes. */
function useBegunText() {
  const { type: entity, id, note } = useFilePage()
  const { words: typed, keep } = useKeptWords<string>(`yellow note on ${entity} ${id}`)
  return { typed, type: (text: string | undefined) => keep(text, !!text && text !== note?.body) }
}

/** Both answer with what the server has made of it; undefined when it has not. */
function useNoteMutations() {
  const { type: entity, id } = useFilePage()
  const [save] = useDataMutation({
    untyped: true,
    entity,
    responseData: { id: null, postIt: postItFields },
  })
  const change = async (postIt: { set: { body: string } } | { delete: true }) =>
    (await save({ id }, { relations: { postIt } })).saved
  return { write: (body: string) => change({ set: { body } }), remove: () => change({ delete: true }) }
}

/** Carried about by its head on a wide screen, never beyond the page. All notes lie at the same place. */
function usePlace() {
  const stored = useSetting(SettingsCatalogue.yellowNotePosition())
  const ref = useRef<HTMLElement>(null)
  const [height, setHeight] = useState(0)
  useResizeObserver(ref, ({ target }) => setHeight((target as HTMLElement).offsetHeight))
  const grip = useRef({ x: 0, y: 0 })
  const [carried, carry] = useState<{ x: number; y: number }>()
  const isWide = useIsScreenFrom('lg')
  const place = carried ?? stored.value

  const drop = () => {
    if (!carried) return
    const { offsetLeft: x, offsetTop: y } = ref.current!
    void stored.set({ x, y })
    carry(undefined)
  }
  const handle = {
    'data-carried': carried ? '' : undefined,
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      if ((event.target as Element).closest('button')) return
      const { offsetLeft, offsetTop } = ref.current!
      grip.current = { x: event.clientX - offsetLeft, y: event.clientY - offsetTop }
      event.currentTarget.setPointerCapture(event.pointerId)
    },
    onPointerMove: ({ currentTarget, pointerId, clientX, clientY }: PointerEvent<HTMLElement>) => {
      if (currentTarget.hasPointerCapture(pointerId))
        carry({ x: clientX - grip.current.x, y: clientY - grip.current.y })
    },
    onPointerUp: drop,
    onPointerCancel: drop,
  }
  const style: CSSProperties | undefined =
    isWide && place
      ? {
          left: `clamp(0px, ${place.x}px, 100% - var(--width))`,
          top: `clamp(0px, ${place.y}px, 100% - ${height}px)`,
        }
      : undefined
  return { ref, style, handle: isWide ? handle : {} }
}
