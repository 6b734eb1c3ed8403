import { createContext, type ReactNode, type RefCallback, use, useImperativeHandle, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useOpenEntry } from './openEntry.ts'

/** A search that the user has confirmed before it was answered. */
export interface OpenSearch {
  text: string
  /** Why nothing could be chosen. Undefined until the answer arrives. */
  mistake?: string
  /** The field has several values and goes on showing them. */
  isAdded?: boolean
}
export type ShowOpenSearch = (search?: OpenSearch) => void

/** Gives the picker of a field the function that shows an open search in place of the value. */
export const OpenSearchContext = createContext<RefCallback<ShowOpenSearch> | undefined>(undefined)

/** A new value replaces the text of a search that has found nothing. */
export function useOpenSearch(value: unknown, field: Parameters<typeof useOpenEntry>[0]) {
  const [open, setOpen] = useState<OpenSearch & { value: unknown }>()
  useImperativeHandle(use(OpenSearchContext), () => (search) => setOpen(search && { ...search, value }), [value])
  useOpenEntry(field, open?.text, !open?.mistake)
  if (open?.mistake && open.value !== value && typeof value !== 'object') setOpen(undefined)
  return [open, () => setOpen(undefined)] as const
}

/** Keeps the form from being saved during an open search, by an input with a custom validity. Buttons cannot have one. */
export function OpenSearchGuard({ text, mistake, label }: Omit<OpenSearch, 'isAdded'> & { label?: ReactNode }) {
  const t = useT()
  return (
    <input
      // A new text needs a new input, because the browser keeps the first one.
      key={text}
      hidden
      data-coming={mistake === undefined ? '' : undefined}
      aria-label={typeof label === 'string' ? label : undefined}
      defaultValue={text}
      ref={(input) => input?.setCustomValidity(mistake ?? t('COMMON.LOADING'))}
    />
  )
}
