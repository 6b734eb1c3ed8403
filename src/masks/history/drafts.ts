import { createContext } from 'react'
import { isHtmlEmpty } from '../../lib/text.ts'

/** What somebody is writing in the history of a record, in HTML. */
export interface CommentDrafts {
  /** A new comment. */
  comment: string
  /** One of his own that he is correcting. */
  correction?: { id: string; text: string }
}

/** Whoever shows a history keeps the drafts, so that they are still there when the history comes back. */
export interface KeptDrafts {
  drafts: CommentDrafts
  changeDrafts: (changes: Partial<CommentDrafts>) => void
}

/** A picture says something without a word. */
export const isCommentEmpty = (html: string) => isHtmlEmpty(html) && !/<img\b/i.test(html)

/** Whether anything of it would be missed. */
export const isBegun = ({ comment, correction }: CommentDrafts) => !!correction || !isCommentEmpty(comment)

export const noDrafts: CommentDrafts = { comment: '' }
export const DraftsContext = createContext<KeptDrafts>({ drafts: noDrafts, changeDrafts: () => {} })
