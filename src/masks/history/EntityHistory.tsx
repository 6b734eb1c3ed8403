import { MessageSquarePlus } from 'lucide-react'
import { use, useEffect, useEffectEvent, useState } from 'react'
import { createPortal } from 'react-dom'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { TabRow } from '../../ui/look/TabRow.tsx'
import { serializeMentions } from '../../ui/richText/mentions.ts'
import { FootPlace } from '../../ui/screens/footPlace.ts'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import { useMayEdit } from '../mask.tsx'
import { CommentEditor } from './CommentEditor.tsx'
import css from './EntityHistory.module.css'
import { EventList } from './EventList.tsx'
import { isCommentEmpty, UnsentCommentsContext } from './unsentComments.ts'
import { type HistoryEvent, type HistorySubject, useComments, useHistory } from './useHistory.ts'
import { useSending } from './useSending.ts'

interface Props {
  subject: HistorySubject
  /** For previews, which have less space. */
  isCompact?: boolean
}

const isComment = (event: HistoryEvent) => event.__typename === 'CommentEvent'
const tabs = {
  all: () => true,
  comments: isComment,
  events: (event: HistoryEvent) => !isComment(event),
}
type HistoryTab = keyof typeof tabs

/** The changes of a record and the comments on it. */
export function EntityHistory({ subject, isCompact = false }: Props) {
  const t = useT()
  const { unsent, changeUnsent } = use(UnsentCommentsContext)
  const { events, pending, total } = useHistory(subject)
  const [tab, setTab] = useState<HistoryTab>('all')
  const count = (which: HistoryTab) => ` (${events.filter(tabs[which]).length})`
  const labels: Record<HistoryTab, string> = {
    all: t('COMMON.ALL'),
    comments: t('COMMON.COMMENTS') + count('comments'),
    events: t('COMMON.EVENTS') + count('events'),
  }
  const isLoading = pending && !events.length
  return (
    <section className={css.history} data-compact={isCompact ? '' : undefined} aria-label={t('MASK.HISTORY')}>
      <Composer
        subject={subject}
        events={events}
        text={unsent.comment}
        onChange={(comment) => changeUnsent({ comment })}
      />
      {!isCompact && (
        <TabRow
          isSmall
          className={css.tabs}
          items={(Object.keys(tabs) as HistoryTab[]).map((id) => ({ id, name: labels[id] }))}
          value={tab}
          onChange={setTab}
        />
      )}
      {isLoading && <ComingPart />}
      {!isLoading && !total && <p className={css.nothing}>{t('COMMON.NO_DATA')}</p>}
      <EventList
        entity={subject.entity}
        events={events}
        isShown={tabs[tab]}
        editedId={unsent.correction?.id}
        onEdit={changeUnsent}
      />
    </section>
  )
}

interface ComposerProps {
  subject: HistorySubject
  events: readonly HistoryEvent[]
  text: string
  onChange: (html: string) => void
}

interface SentComment {
  text: string
  /** The ids of the events that were already there. */
  known: string[]
}

/** Notices that the server has stored a comment although its answer was lost, so that the user does not send it twice. */
function useArrivedComment(sent: SentComment | undefined, events: readonly HistoryEvent[], onArrived: () => void) {
  const userId = useUser()?.benutzerCode
  const hasArrived =
    !!sent &&
    events.some(
      (event) =>
        event.__typename === 'CommentEvent' &&
        event.user?.id === userId &&
        !sent.known.includes(event.id) &&
        event.text === serializeMentions(sent.text),
    )
  const tell = useEffectEvent(onArrived)
  useEffect(() => {
    if (hasArrived) tell()
  }, [hasArrived])
}

/** The field for a new comment. It has one line until it receives the focus. */
function Composer({ subject, events, text, onChange }: ComposerProps) {
  const t = useT()
  const { add } = useComments()
  const mayComment = useMayEdit()
  const [unanswered, setUnanswered] = useState<SentComment>()
  const { send, isSending, isClosed, keys } = useSending(text, async (text) => {
    const sent = { text, known: events.map(({ id }) => id) }
    if (await add(subject, text)) onChange('')
    else setUnanswered(sent)
  })
  useArrivedComment(unanswered?.text === text ? unanswered : undefined, events, () => onChange(''))
  const [isFocused, setFocused] = useState(false)
  const isEmpty = isCommentEmpty(text)
  const foot = use(FootPlace)
  const isOpen = isFocused || !isEmpty

  if (!mayComment && isEmpty) return <p className={css.nothing}>{t('MASK.MAY_NOT_COMMENT')}</p>
  const composer = (
    <div
      className={css.composer}
      data-open={isOpen || undefined}
      data-foot={!!foot || undefined}
      {...keys}
      onFocus={() => setFocused(true)}
      onBlur={({ currentTarget, relatedTarget }) => {
        const fold = () => setFocused(currentTarget.contains(document.activeElement))
        if (currentTarget.contains(relatedTarget)) return
        // Folding moves the comments below, and the user may just be clicking one of their buttons.
        if (document.querySelector(':active')) addEventListener('pointerup', () => setTimeout(fold), { once: true })
        else setFocused(false)
      }}
    >
      <CommentEditor
        value={text}
        onChange={onChange}
        placeholder={t('MASK.ADD_COMMENT')}
        minRows={isOpen ? 3 : 1}
        hideToolbar={!isOpen}
        disabled={!mayComment || isClosed}
      />
      {isOpen && (
        <BaseActionButton
          icon={<MessageSquarePlus size={20} strokeWidth={1.75} aria-hidden />}
          title={t('MASK.ADD_COMMENT')}
          disabled={isEmpty || isSending}
          onClick={() => void send()}
        />
      )}
    </div>
  )
  return foot ? createPortal(composer, foot) : composer
}
