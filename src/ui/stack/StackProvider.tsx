import {
  type ComponentType,
  createContext,
  type Dispatch,
  type ReactNode,
  type SetStateAction,
  use,
  useCallback,
  useEffect,
  useId,
  useMemo,
  useState,
} from 'react'
import { useLatest } from '../../lib/useLatest.ts'
import { useRequired } from '../../lib/useRequired.ts'
import { type Objection, objectionOf, setObjection } from './leaving.ts'
import { UnsavedChangesDialog } from './UnsavedChangesDialog.tsx'

/** One view of a stack. Callers may add fields of their own. */
export interface ViewStackItem {
  view: ReactNode
  /** A view without a title has no header. */
  title?: string
  /** Only its first line stands in the header, the whole text in a tooltip. */
  subTitle?: string
  /** What later views call this one; else its title. */
  breadcrumbTitle?: string
  breadcrumbRightElement?: ReactNode
  /** These three belong to views that an address opens. */
  route?: string
  withBreadcrumbs?: boolean
  decorator?: ComponentType<{ children: ReactNode }>
  [own: string]: unknown
}

type Update<T> = T | ((old: T) => T)

/** Where the current view stands and what it can do: the same for as long as it is shown. */
interface StackPlace {
  currentStackIndex: number
  /** Of the address that opened the view. */
  route: string | undefined
  /** These three ask first when the current view objects. */
  go: (item: ViewStackItem) => Promise<void>
  /** To the view below, or to any other by its index. Never closes. */
  goBack: (index?: number) => Promise<void>
  close: () => Promise<void>
  /** Closes without asking. */
  onClose: () => void
  updateCurrent: (item: Update<ViewStackItem>) => void
  setStack: (stack: Update<ViewStackItem[]>) => void
  setLocalState: <T>(key: string, value: Update<T | undefined>) => void
  getLocalState: <T>(key: string) => T | undefined
  /** What a view wants to find again when somebody comes back to it. */
  setCurrentViewState: <T>(name: string, value: Update<T | undefined>) => void
  getCurrentViewState: <T>(name: string, index?: number) => T | undefined
  /** One for each stack. A move that it lets go ahead removes it. */
  setObjectionListener: (objection: Objection | null | undefined) => void
  /** Asks whether unsaved changes may go: true when the user discards them. */
  confirm: (reason?: string) => Promise<boolean>
}

/** Also what the views are called, which changes while a form is being loaded. */
export interface HistoryStack extends StackPlace {
  /** Views above the current one are left from a step back; the next push drops them. */
  stack: ViewStackItem[]
  current: ViewStackItem | undefined
  direction: 'push' | 'pop'
}

const StackPlaceContext = createContext<StackPlace | undefined>(undefined)
const HistoryStackContext = createContext<HistoryStack | undefined>(undefined)

/** The index of the entry whose view is being drawn. */
export const ViewIndexContext = createContext<number | undefined>(undefined)

const NO_STACK = 'History Stack Bag is undefined. Make sure that you wrapped you component with <StackProvider>'

/** For all that shows no names: a form must not be drawn again because it has said what it is called. */
export const useStackPlace = () => useRequired(StackPlaceContext, NO_STACK)

export function useHistoryStack() {
  const bag = useRequired(HistoryStackContext, NO_STACK)
  const viewIndex = use(ViewIndexContext)
  return { ...bag, viewIndex, viewStackItem: viewIndex === undefined ? bag.current : bag.stack[viewIndex] }
}

interface Props {
  /** A constant or memoised: another object starts the stack afresh, and what was typed is gone. */
  initialView?: ViewStackItem
  onClose?: () => void
  children: ReactNode
}

/** Holds the views that lie over one another in one place of the screen. */
export function StackProvider({ initialView, onClose: leave, children }: Props) {
  const id = useId()
  const latestLeave = useLatest(leave)
  const [state, setState] = useState(() => startWith(initialView))
  const [startedWith, setStartedWith] = useState(initialView)
  if (startedWith !== initialView) {
    setStartedWith(initialView)
    setState(startWith(initialView))
  }
  useEffect(() => () => setObjection(id, null), [id])

  const [question, setQuestion] = useState<Question>()
  const moves = useMemo(() => movesOf(id, setState, setQuestion), [id])
  const onClose = useCallback(() => latestLeave.current?.(), [latestLeave])
  const close = useCallback(() => guarded(id, onClose), [id, onClose])
  const memory = useMemo(() => memoryOf(state.local, state.index), [state.local, state.index])
  const current = state.stack[state.index]
  const route = current?.route
  const place = useMemo<StackPlace>(
    () => ({ ...moves, ...memory, close, onClose, currentStackIndex: state.index, route }),
    [moves, memory, close, onClose, state.index, route],
  )
  const bag = useMemo<HistoryStack>(
    () => ({ ...place, stack: state.stack, current, direction: state.direction }),
    [place, state.stack, current, state.direction],
  )
  return (
    <StackPlaceContext value={place}>
      <HistoryStackContext value={bag}>
        <UnsavedChangesDialog
          open={!!question}
          reason={question?.reason}
          onAnswer={(discard) => {
            question?.answer(discard)
            setQuestion(undefined)
          }}
        />
        {children}
      </HistoryStackContext>
    </StackPlaceContext>
  )
}

interface Question {
  reason?: string
  answer: (discard: boolean) => void
}

interface State {
  stack: ViewStackItem[]
  index: number
  direction: 'push' | 'pop'
  local: Memory
}

/** What the views want to find again. It changes in place: nothing on the screen depends on it. */
type Memory = Map<string, unknown>

const startWith = (view?: ViewStackItem): State => ({
  stack: view ? [view] : [],
  index: 0,
  direction: 'push',
  local: new Map(),
})

const viewKey = (index: number) => `view_${index}`
const updated = <T,>(update: Update<T>, old: T) =>
  typeof update === 'function' ? (update as (old: T) => T)(old) : update

/** Runs a move unless the stack's objection listener refuses it. */
async function guarded(stackId: string, move: () => void) {
  const objection = objectionOf(stackId)
  if (objection && !(await objection())) return
  setObjection(stackId, null)
  move()
}

function movesOf(
  stackId: string,
  setState: Dispatch<SetStateAction<State>>,
  setQuestion: Dispatch<SetStateAction<Question | undefined>>,
) {
  return {
    go: (item) => guarded(stackId, () => setState((old) => push(old, item))),
    goBack: (index) =>
      guarded(stackId, () =>
        setState((old) => ({ ...old, direction: 'pop', index: Math.max(0, index ?? old.index - 1) })),
      ),
    updateCurrent: (item) => setState((old) => replaceCurrent(old, item)),
    setStack: (stack) => setState((old) => ({ ...old, stack: updated(stack, old.stack) })),
    setObjectionListener: (objection) => {
      setObjection(stackId, objection)
      if (objection) return
      // What was just saved is no longer in question, though Back was pressed while the answer was on its way.
      setQuestion((open) => {
        open?.answer(false)
        return undefined
      })
    },
    confirm: (reason) =>
      new Promise((answer) => {
        setQuestion((open) => {
          open?.answer(false)
          return { reason, answer }
        })
      }),
  } satisfies Partial<HistoryStack>
}

function memoryOf(local: Memory, current: number) {
  const stateOf = (index: number) => (local.get(viewKey(index)) ?? {}) as Record<string, unknown>
  return {
    setLocalState: (key, value) => void local.set(key, updated(value, local.get(key) as never)),
    getLocalState: <T,>(key: string) => local.get(key) as T | undefined,
    setCurrentViewState: (name, value) => {
      const view = stateOf(current)
      local.set(viewKey(current), { ...view, [name]: updated(value, view[name] as never) })
    },
    getCurrentViewState: <T,>(name: string, index = current) => stateOf(index)[name] as T | undefined,
  } satisfies Partial<HistoryStack>
}

/** Drops what a step back has left above, and what those views remembered. */
function push({ stack, index, local }: State, item: ViewStackItem): State {
  const dropped = stack.slice(index + 1).map((_, above) => viewKey(index + 1 + above))
  return {
    stack: [...stack.slice(0, index + 1), item],
    index: index + 1,
    direction: 'push',
    local: new Map([...local].filter(([key]) => !dropped.includes(key))),
  }
}

/** Forms write their title on every change of the record: the same once more draws nothing. */
function replaceCurrent(state: State, update: Update<ViewStackItem>): State {
  const old = state.stack[state.index]
  const item = updated(update, old ?? { view: null })
  const keys = Object.keys({ ...old, ...item })
  return keys.every((key) => old?.[key] === item[key])
    ? state
    : { ...state, stack: state.stack.with(state.index, item) }
}
