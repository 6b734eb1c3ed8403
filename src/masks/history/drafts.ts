import { createContext } from 'react'
import { isHtmlEmpty } from '../../lib/text.ts'

/** The unsent comments in the history of a record, as HTML. */
export interface CommentDrafts {
  /** A new comment. */
  comment: string
  /** An existing comment that the user is editing. */
  correction?: { id: string; text: string }
}

/** The owner of a history stores the drafts, so that they survive when the history unmounts. */
export interface KeptDrafts {
  drafts: CommentDrafts
  changeDrafts: (changes: Partial<CommentDrafts>) => void
}

/** A comment with only a picture is not empty. */
export const isCommentEmpty = (html: string) => isHtmlEmpty(html) && !/<img\b/i.test(html)

/** Whether there is a draft that must not be lost. */
export const isBegun = ({ comment, correction }: CommentDrafts) => !!correction || !isCommentEmpty(comment)

export const noDrafts: CommentDrafts = { comment: '' }
export const DraftsContext = createContext<KeptDrafts>({ drafts: noDrafts, changeDrafts: () => {} })
