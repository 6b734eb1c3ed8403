import { MessageSquarePlus } from 'lucide-react'
import { use, useEffect, useEffectEvent, useState } from 'react'
import { createPortal } from 'react-dom'
import { useT } from '../../i18n/texts.ts'
import { afterClick } from '../../lib/dom.ts'
import { textToHtml } from '../../lib/text.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { TabRow } from '../../ui/look/TabRow.tsx'
import { serializeMentions } from '../../ui/richText/mentions.ts'
import { FootPlace } from '../../ui/screens/footPlace.ts'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import { useMayEdit } from '../mask.tsx'
import { tellGone } from '../preview/unsentChanges.tsx'
import { CommentEditor } from './CommentEditor.tsx'
import css from './EntityHistory.module.css'
import { EventList } from './EventList.tsx'
import { isCommentEmpty, isContinued, UnsentCommentsContext } from './unsentComments.ts'
import { type HistoryEvent, type HistorySubject, useComments, useFindSent, useHistory } from './useHistory.ts'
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
  const { events, pending, failed, total } = useHistory(subject)
  const { correction } = unsent
  const isCommentGone = !!correction && !pending && !failed && !events.some(({ id }) => id === correction.id)
  const giveUpCorrection = useEffectEvent(() => {
    tellGone({ text: correction?.text })
    changeUnsent({ correction: undefined })
  })
  useEffect(() => {
    if (isCommentGone) giveUpCorrection()
  }, [isCommentGone])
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
      <Composer subject={subject} events={events} />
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
}

/** The field for a new comment. It has one line until it receives the focus. */
function Composer({ subject, events }: ComposerProps) {
  const t = useT()
  const { unsent, changeUnsent, getUnsent } = use(UnsentCommentsContext)
  const text = unsent.comment
  const { add, edit } = useComments()
  const mayComment = useMayEdit()
  const { findAmong, findStored } = useFindSent(subject)
  const clear = () => changeUnsent({ comment: '', unanswered: undefined })
  const { unanswered } = unsent
  const deliver = async (text: string) => {
    // If the server does not answer, the user has already seen a message.
    const stored = unanswered && (await findStored(unanswered).catch(() => 'unknown' as const))
    if (stored === 'unknown') return
    const html = serializeMentions(text)
    // If the user has only added to the text since the answer was lost, the stored comment is changed. Otherwise it is
    // a new comment.
    const isLonger = !!stored?.text && isContinued(stored.text, html)
    const known = unanswered?.known ?? events.map(({ id }) => id)
    // Before the answer, because the browser may close.
    changeUnsent({ unanswered: { texts: [...(unanswered?.texts ?? []), text], known } })
    const isSent = stored?.text === html || (await (isLonger ? edit(stored, text) : add(subject, text)))
    // The user may be typing the next comment, because this one has already arrived in the history.
    if (isSent && getUnsent().unanswered) clear()
  }
  const { send, isSending, isClosed, place } = useSending(text, deliver, (typed) =>
    changeUnsent({ comment: getUnsent().comment + textToHtml(typed) }),
  )
  const hasArrived = !!unanswered && findAmong(unanswered, events)?.text === serializeMentions(text)
  const clearArrived = useEffectEvent(clear)
  useEffect(() => {
    if (hasArrived) clearArrived()
  }, [hasArrived])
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
      {...place}
      onFocus={() => setFocused(true)}
      onBlur={({ currentTarget, relatedTarget }) => {
        // Folding moves the comments below, and the user may just be clicking one of their buttons.
        if (!currentTarget.contains(relatedTarget))
          afterClick(() => setFocused(currentTarget.contains(document.activeElement)))
      }}
    >
      <CommentEditor
        value={text}
        laterText={() => getUnsent().comment}
        onChange={(comment) => changeUnsent({ comment })}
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
