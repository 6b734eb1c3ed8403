import { createContext, type Dispatch, type ReactElement, type ReactNode, type SetStateAction, useState } from 'react'
import { notify } from '../core/notify.ts'
import { ClosePickerContext, ConfirmedSearchContext } from './PickerPopover.tsx'

/** A picker that was closed after Enter, but before the answer. */
interface UnansweredSearch {
  id: string
  picker: ReactElement
}

export const UnansweredSearchContext = createContext<Dispatch<SetStateAction<UnansweredSearch[]>>>(() => {})

/**
 * Makes the choices of such pickers afterwards, for content whose choices apply immediately. Pickers of fields do not need
 * it, because their popover waits for the answer.
 */
export function UnansweredSearches({ children }: { children: ReactNode }) {
  const [unanswered, setUnanswered] = useState<UnansweredSearch[]>([])
  return (
    <UnansweredSearchContext value={setUnanswered}>
      {children}
      {unanswered.map(({ id, picker }) => {
        const end = () => setUnanswered((all) => all.filter((one) => one.id !== id))
        const fail = (text: string, mistake: string) => {
          notify({ text: `${text}: ${mistake}`, variant: 'error' })
          end()
        }
        const confirmed = { fail, confirm: () => {}, isHidden: true }
        return (
          <div key={id} hidden>
            <ClosePickerContext value={end}>
              <ConfirmedSearchContext value={confirmed}>{picker}</ConfirmedSearchContext>
            </ClosePickerContext>
          </div>
        )
      })}
    </UnansweredSearchContext>
  )
}
