import { createContext, type ReactNode, use, useEffect, useMemo, useState } from 'react'

interface Slot {
  component: ReactNode
  setComponent: (component: ReactNode) => void
}

const SlotContext = createContext<Slot>({
  component: null,
  setComponent: () => console.warn('There is no context provider, so this hook has no action.'),
})

/** A slot in the header of a list page that the list itself fills. */
export function ListPageHeaderSlotProvider({ children }: { children: ReactNode }) {
  const [component, setComponent] = useState<ReactNode>(null)
  const slot = useMemo(() => ({ component, setComponent }), [component])
  return <SlotContext value={slot}>{children}</SlotContext>
}

export const useListPageHeaderSlot = () => use(SlotContext).component

/** Shows an element in the slot while the caller is mounted. The element must be memoised. */
export function useSetListPageHeaderSlot(element: ReactNode) {
  const { setComponent } = use(SlotContext)
  useEffect(() => {
    setComponent(element)
    return () => setComponent(null)
  }, [element, setComponent])
}
