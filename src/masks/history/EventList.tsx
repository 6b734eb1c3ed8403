import { Ellipsis } from 'lucide-react'
import { type MouseEvent, memo, type ReactNode, use, useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useUsersContext } from '../../data/users.tsx'
import { formatDateTime } from '../../i18n/dates.ts'
import { entityName, findText, useT } from '../../i18n/texts.ts'
import { usePopoverState } from '../../lib/dom.ts'
import { asMarkup, textToHtml } from '../../lib/text.ts'
import { namedAction } from '../../ui/buttons/actions.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { Picture } from '../../ui/files/Picture.tsx'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { Menu } from '../../ui/layers/Menu.tsx'
import { ActionMenuItem } from '../../ui/layers/ToolbarMenu.tsx'
import { Avatar } from '../../ui/look/Avatar.tsx'
import page from '../../ui/look/page.module.css'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { isHtmlText } from '../../ui/richText/emailHtml.ts'
import { serializeMentions } from '../../ui/richText/mentions.ts'
import { SafeHtml } from '../../ui/richText/SafeHtml.tsx'
import { useShownMentions } from '../../ui/richText/useShownMentions.ts'
import { CommentEditor } from './CommentEditor.tsx'
import { colleagueFields, fieldName, readable } from './changedFields.ts'
import { groupEventsByDate } from './dateGroups.ts'
import css from './EntityHistory.module.css'
import { isCommentEmpty, isContinued, type KeptComments, UnsentCommentsContext } from './unsentComments.ts'
import { type CommentEvent, type HistoryEvent, useComments } from './useHistory.ts'
import { useSending } from './useSending.ts'

/** These only repeat another change: the kind of a linked record, and the id of a named rating. */
const REPEATED = ['sdobjtype', 'bzobjtype', 'ratingstatusid']

interface Props {
  entity: string
  events: readonly HistoryEvent[]
  isShown: (event: HistoryEvent) => boolean
  /** The id of the comment that the user is editing. */
  editedId?: string
  onEdit: KeptComments['changeUnsent']
}

/** Memoised, so that typing a comment does not redraw the list. */
export const EventList = memo(function EventList({ entity, events, isShown, editedId, onEdit }: Props) {
  return groupEventsByDate(events.filter(isShown)).map(({ label, events }) => (
    <section key={events[0]!.id}>
      <h2 className={css.date}>{label}</h2>
      {events.map((event) =>
        event.__typename === 'CommentEvent' ? (
          <Comment
            key={event.id}
            event={event}
            isEdited={editedId === event.id}
            onEdit={editedId ? undefined : onEdit}
          />
        ) : (
          <Entry key={event.id} event={event}>
            {event.__typename === 'ChangeEvent'
              ? event.changes
                  .filter(({ propertyName }) => !REPEATED.includes(propertyName.toLowerCase()))
                  .map((change) => <Change key={change.propertyName} entity={entity} {...change} />)
              : findText('COMMON.CREATED', { name: entityName(entity) })}
          </Entry>
        ),
      )}
    </section>
  ))
})

/** An event with its user and time. The content is below. */
function Entry({ event, children, menu }: { event: HistoryEvent; children: ReactNode; menu?: ReactNode }) {
  const t = useT()
  const { user, creationDate } = event
  return (
    <article className={css.event} data-comment={event.__typename === 'CommentEvent' ? '' : undefined}>
      {user ? <UserAvatar userId={user.id} /> : <Avatar shortName="?" bgColor="var(--fill)" fontColor="var(--ink)" />}
      <header className={css.head}>
        <b>{user?.displayName ?? t('COMMON.UNKNOWN')}</b>
        <time dateTime={creationDate}>{formatDateTime(creationDate, 'DATE_TIME_SIMPLE')}</time>
      </header>
      <div className={css.what}>{children}</div>
      {menu}
    </article>
  )
}

interface ChangeProps {
  entity: string
  propertyName: string
  newValue: string | null
}

function Change({ entity, propertyName, newValue }: ChangeProps) {
  const t = useT()
  const { usersById } = useUsersContext()
  const name = fieldName(propertyName, entity) ?? propertyName
  const colleague = colleagueFields.includes(propertyName) && usersById.get(Number(newValue))?.displayName
  // The ids of other records mean nothing to users, so they are not shown.
  if (!colleague && /(Code\d?|Id)$/.test(propertyName) && /^\d+$/.test(newValue ?? ''))
    return <div className={css.change}>{t('MASK.FIELD_CHANGED', { name })}</div>
  const value = newValue || '-'
  return (
    <div className={css.change}>
      <span>{name}:</span>{' '}
      <div className={css.value}>
        {isHtmlText(value) ? (
          <SafeHtml className={css.text} html={asMarkup(value)} />
        ) : (
          colleague || (findText(`${entity}.${value}`) ?? readable(value, propertyName, entity))
        )}
      </div>
    </div>
  )
}

interface CommentProps {
  event: CommentEvent
  isEdited: boolean
  /** Undefined while the user is editing a comment. */
  onEdit?: KeptComments['changeUnsent']
}

function Comment({ event, isEdited, onEdit }: CommentProps) {
  const t = useT()
  const isMine = event.user?.id === useUser()?.benutzerCode
  const html = useShownMentions(event.text ?? '')
  const [picture, showPicture] = useState<string>()
  const closePicture = () => showPicture(undefined)
  const openPicture = ({ target }: MouseEvent) => {
    if (target instanceof HTMLImageElement && target.src) showPicture(target.src)
  }
  return (
    <Entry
      event={event}
      menu={
        isMine &&
        onEdit && (
          <CommentMenu
            event={event}
            onEdit={() => onEdit({ correction: { id: event.id, text: html, from: event.text } })}
          />
        )
      }
    >
      {isEdited ? (
        <CommentForm event={event} />
      ) : (
        <div onClick={openPicture}>
          <SafeHtml className={css.text} html={html} />
        </div>
      )}
      <BareDialog fullScreen open={!!picture} aria-label={t('MASK.IMAGE')} onClose={closePicture}>
        <header className={`${page.head} ${page.ruled}`}>
          <CloseButton onClick={closePicture} />
        </header>
        <div className={css.large}>{picture && <Picture url={picture} name="" onError={closePicture} />}</div>
      </BareDialog>
    </Entry>
  )
}

function CommentMenu({ event, onEdit }: { event: CommentEvent; onEdit: () => void }) {
  const t = useT()
  const { remove } = useComments()
  const confirmDelete = useConfirmDelete()
  const { anchorEl, open, handleClick, onClose } = usePopoverState()
  const ask = async () => {
    const isMeant = await confirmDelete({
      title: t('ALERTS.DELETE_COMMENT.TITLE'),
      description: t('ALERTS.DELETE_COMMENT.DESCRIPTION'),
    })
    if (isMeant) await remove(event)
  }
  return (
    <>
      <IconButtonWithTooltip
        className={css.more}
        tooltip={t('COMMON.MORE_OPTIONS')}
        aria-haspopup="menu"
        aria-expanded={open}
        icon={<Ellipsis size={20} strokeWidth={1.75} aria-hidden />}
        onClick={(event) => handleClick(event)}
      />
      <Menu open={open} anchorEl={anchorEl} onClose={onClose} onClick={onClose}>
        <ActionMenuItem action={namedAction('edit', { onClick: onEdit }, t)} />
        <ActionMenuItem action={namedAction('remove', { onClick: () => void ask() }, t)} />
      </Menu>
    </>
  )
}

/** Edits a comment. It starts with the stored text. */
function CommentForm({ event }: { event: CommentEvent }) {
  const t = useT()
  const { edit } = useComments()
  const { unsent, changeUnsent, getUnsent } = use(UnsentCommentsContext)
  const text = unsent.correction?.text ?? ''
  const laterText = () => {
    const { correction } = getUnsent()
    return correction?.id === event.id ? correction.text : undefined
  }
  const { confirm } = useDialogs()
  const from = unsent.correction?.from
  const setText = (text: string) => changeUnsent({ correction: { id: event.id, text, from } })
  const onEnd = () => changeUnsent({ correction: undefined })
  /** Asks before the user replaces words that they have saved in another window in the meantime. */
  const mayReplace = async (html: string) =>
    event.text === from ||
    isContinued(event.text ?? '', html) ||
    confirm({
      title: t('MASK.RECORD_CHANGED'),
      description: t('MASK.RECORD_CHANGED_HINT'),
      confirmLabel: t('COMMON.SAVE'),
      cancelLabel: t('ALERTS.BTN_ABORT'),
    })
  const deliver = async (text: string) => {
    if ((await mayReplace(serializeMentions(text))) && (await edit(event, text))) onEnd()
  }
  const { send, isSending, isClosed, place } = useSending(text, deliver, (typed) =>
    setText((laterText() ?? text) + textToHtml(typed)),
  )
  return (
    <div className={css.composer} {...place}>
      <CommentEditor
        autoFocus
        value={text}
        laterText={laterText}
        onChange={setText}
        placeholder=""
        minRows={3}
        disabled={isClosed}
      />
      <div>
        <BaseActionButton title={t('COMMON.ABORT')} onClick={onEnd} />
        <BaseActionButton
          title={t('ALERTS.BTN_SAVE')}
          disabled={isSending || isCommentEmpty(text)}
          onClick={() => void send()}
        />
      </div>
    </div>
  )
}
