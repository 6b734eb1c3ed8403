import { createContext, type ReactNode, use, useEffect, useMemo, useState } from 'react'

interface Slot {
  component: ReactNode
  setComponent: (component: ReactNode) => void
}

const SlotContext = createContext<Slot>({
  component: null,
  setComponent: () => console.warn('There is no context provider, so this hook has no action.'),
})

/** A place in a list page's head that the list itself fills. */
export function ListPageHeaderSlotProvider({ children }: { children: ReactNode }) {
  const [component, setComponent] = useState<ReactNode>(null)
  const slot = useMemo(() => ({ component, setComponent }), [component])
  return <SlotContext value={slot}>{children}</SlotContext>
}

export const useListPageHeaderSlot = () => use(SlotContext).component

/** Shows an element there for as long as the caller is on screen; memoise it. */
export function useSetListPageHeaderSlot(element: ReactNode) {
  const { setComponent } = use(SlotContext)
  useEffect(() => {
    setComponent(element)
    return () => setComponent(null)
  }, [element, setComponent])
}
