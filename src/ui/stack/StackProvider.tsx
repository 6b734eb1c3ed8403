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

/** A view of a stack. Callers can add their own fields. */
export interface ViewStackItem {
  view: ReactNode
  /** A view without a title has no header. */
  title?: string
  /** The header shows its first line and a tooltip with the whole text. */
  subTitle?: string
  /** The name in the breadcrumbs; by default the title. */
  breadcrumbTitle?: string
  breadcrumbRightElement?: ReactNode
  /** These three are only for views that an address opens. */
  route?: string
  withBreadcrumbs?: boolean
  decorator?: ComponentType<{ children: ReactNode }>
  [own: string]: unknown
}

type Update<T> = T | ((old: T) => T)

/**
 * The position of the current view and the functions of its stack. The object stays the same while the view is shown.
 */
interface StackPlace {
  currentStackIndex: number
  /** The route that opened the view. */
  route: string | undefined
  /** `go`, `goBack` and `close` ask the current view first if it objects. */
  go: (item: ViewStackItem) => Promise<void>
  /** Goes back to the previous view, or to the one with the index. Never closes the stack. */
  goBack: (index?: number) => Promise<void>
  close: () => Promise<void>
  /** Closes without asking. */
  onClose: () => void
  updateCurrent: (item: Update<ViewStackItem>) => void
  setStack: (stack: Update<ViewStackItem[]>) => void
  setLocalState: <T>(key: string, value: Update<T | undefined>) => void
  getLocalState: <T>(key: string) => T | undefined
  /** The state that a view restores when the user returns to it. */
  setCurrentViewState: <T>(name: string, value: Update<T | undefined>) => void
  getCurrentViewState: <T>(name: string, index?: number) => T | undefined
  /** Each stack has one listener. It is removed when it allows a move. */
  setObjectionListener: (objection: Objection | null | undefined) => void
  /** Asks whether to discard unsaved changes. Resolves with true if the user agrees. */
  confirm: (reason?: string) => Promise<boolean>
}

/** Includes the views and their titles, which change while a form loads. */
export interface HistoryStack extends StackPlace {
  /** After a step back, the views above the current one stay. The next push removes them. */
  stack: ViewStackItem[]
  current: ViewStackItem | undefined
  direction: 'push' | 'pop'
}

const StackPlaceContext = createContext<StackPlace | undefined>(undefined)
const HistoryStackContext = createContext<HistoryStack | undefined>(undefined)

/** The index of the view that is being rendered. */
export const ViewIndexContext = createContext<number | undefined>(undefined)

const NO_STACK = 'History Stack Bag is undefined. Make sure that you wrapped you component with <StackProvider>'

/** For components that do not show titles: a form must not be redrawn because its title has changed. */
export const useStackPlace = () => useRequired(StackPlaceContext, NO_STACK)

export function useHistoryStack() {
  const bag = useRequired(HistoryStackContext, NO_STACK)
  const viewIndex = use(ViewIndexContext)
  return { ...bag, viewIndex, viewStackItem: viewIndex === undefined ? bag.current : bag.stack[viewIndex] }
}

interface Props {
  /** A constant or memoised value: another object resets the stack and loses typed text. */
  initialView?: ViewStackItem
  onClose?: () => void
  children: ReactNode
}

/** Manages a stack of views in one place of the screen. */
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

/** The saved state of the views. It is mutable because nothing on the screen depends on it. */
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

/** Runs a move unless the listener of the stack refuses it. */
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
      // The changes have been saved while the question was open, for example because the user pressed Back during the
      // save.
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

/** Removes the views above the current one and their saved state. */
function push({ stack, index, local }: State, item: ViewStackItem): State {
  const dropped = stack.slice(index + 1).map((_, above) => viewKey(index + 1 + above))
  return {
    stack: [...stack.slice(0, index + 1), item],
    index: index + 1,
    direction: 'push',
    local: new Map([...local].filter(([key]) => !dropped.includes(key))),
  }
}

/** Forms set their title at every change of the record. An unchanged title must not cause a render. */
function replaceCurrent(state: State, update: Update<ViewStackItem>): State {
  const old = state.stack[state.index]
  const item = updated(update, old ?? { view: null })
  const keys = Object.keys({ ...old, ...item })
  return keys.every((key) => old?.[key] === item[key])
    ? state
    : { ...state, stack: state.stack.with(state.index, item) }
}
