import { createContext, type ReactNode, use } from 'react'
import { createPortal } from 'react-dom'

/** The place for further content in the header of the page. Null until the header is drawn, undefined without one. */
export const PageHeadContext = createContext<HTMLElement | null | undefined>(undefined)

/** Shows its children beside the title of the page. Without a page, for example in a dialog, they stay in place. */
export function InPageHead({ children }: { children: ReactNode }) {
  const place = use(PageHeadContext)
  if (place === undefined) return children
  return place && createPortal(children, place)
}
