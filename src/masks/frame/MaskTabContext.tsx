import {
  createContext,
  type ReactNode,
  use,
  useCallback,
  useEffect,
  useInsertionEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'
import { type FieldErrors, useFormContext } from 'react-hook-form'
import { isEqual, useStable } from '../../lib/equal.ts'
import { useRequired } from '../../lib/useRequired.ts'
import { type FormError, isPartOf, listErrors } from '../saving/formErrors.ts'

/** The tab of the fields that a customer's administrator has added. */
export const CUSTOM_FIELDS_TAB = 'individual'

interface TabState {
  /** The active tab. */
  value: string
  onChange: (tab: string) => void
  /** How many fields of each tab are in error. */
  errors: Record<string, number>
  /** What is wrong with fields that stand on none. */
  errorsOutOfSight: FormError[]
  /** Says that a field stands on a tab; the answer takes it back. */
  register: (tab: string, field: string) => () => void
}

const TabContext = createContext<TabState | undefined>(undefined)

interface MaskTabContextProps {
  /** Given, the caller decides which tab is active. */
  value?: string
  /** The first active tab; errors that no tab claims count here. */
  defaultValue: string
  /** The tabs that are there: when the active one goes, the first active one takes its place. */
  tabs?: readonly { value: string }[]
  onChange?: (tab: string) => void
  children: ReactNode
}

export function MaskTabContext({ value: given, defaultValue, tabs, onChange, children }: MaskTabContextProps) {
  const [own, setOwn] = useState(defaultValue)
  const [fields] = useState(() => new TabFields())
  const isThere = !tabs || tabs.some(({ value }) => value === own)
  const value = given ?? (isThere ? own : defaultValue)
  const choose = useCallback(
    (tab: string) => {
      setOwn(tab)
      onChange?.(tab)
    },
    [onChange],
  )
  const formErrors = useFormErrors()
  const registry = useSyncExternalStore(fields.subscribe, fields.snapshot)
  const found = useStable(
    useMemo(
      () => ({
        errors: countErrors(formErrors, registry, defaultValue, value),
        errorsOutOfSight: errorsOnNoTab(formErrors, registry),
      }),
      [formErrors, registry, defaultValue, value],
    ),
  )
  const state = useMemo(
    () => ({ value, onChange: choose, ...found, register: fields.register }),
    [value, choose, found, fields],
  )
  return <TabContext value={state}>{children}</TabContext>
}

export const useMaskTabContext = () =>
  useRequired(TabContext, 'useMaskTabContext must be used within a <MaskTabContext>')

interface PanelState {
  value: string
  register: (field: string) => () => void
}

const PanelContext = createContext<PanelState | undefined>(undefined)

/** Fields below it count for its tab. */
export function MaskTabPanelContext({ value, children }: { value: string; children: ReactNode }) {
  const { register } = useMaskTabContext()
  const state = useMemo(() => ({ value, register: (field: string) => register(value, field) }), [value, register])
  return <PanelContext value={state}>{children}</PanelContext>
}

/** Counts a field for the tab that it stands on, whether that is open or not. */
export function useFieldOfTab(name: string | undefined) {
  const register = use(PanelContext)?.register
  // Ordinary effects do not run on a tab that is drawn unseen.
  useInsertionEffect(() => (name === undefined ? undefined : register?.(name)), [register, name])
}

type Registry = Record<string, readonly string[]>

/** Which fields stand on which tab. A form shows all its fields at once, so the listeners hear of it once. */
class TabFields {
  private registry: Registry = {}
  private shown: Registry = this.registry
  private listeners = new Set<() => void>()
  private scheduled = false

  snapshot = () => this.shown

  subscribe = (listener: () => void) => {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  register = (tab: string, field: string) => {
    this.change(tab, [...this.fieldsOf(tab), field])
    return () => this.change(tab, this.fieldsOf(tab).toSpliced(this.fieldsOf(tab).indexOf(field), 1))
  }

  private fieldsOf = (tab: string) => this.registry[tab] ?? []

  private change(tab: string, fields: readonly string[]) {
    this.registry = { ...this.registry, [tab]: fields }
    if (this.scheduled) return
    this.scheduled = true
    queueMicrotask(() => {
      this.scheduled = false
      if (isEqual(this.shown, this.registry)) return
      this.shown = this.registry
      for (const listener of this.listeners) listener()
    })
  }
}

/** The errors of the surrounding form; none outside of a form. */
function useFormErrors() {
  const form = useFormContext() as ReturnType<typeof useFormContext> | null
  const subscribe = form?.subscribe
  const [errors, setErrors] = useState<FieldErrors>({})
  useEffect(
    // The library changes its errors in place: a copy is needed to see that they differ.
    () => subscribe?.({ formState: { errors: true }, callback: (state) => setErrors({ ...state.errors }) }),
    [subscribe],
  )
  return errors
}

/** Each wrong field counts once, though it may stand on two tabs: where one sees it, if possible. */
export function countErrors(errors: FieldErrors, registry: Registry, defaultTab: string, activeTab = defaultTab) {
  const tabs = [activeTab, ...Object.keys(registry)]
  const wrong: Record<string, Set<string>> = {}
  for (const { name } of listErrors(errors)) {
    const isHere = (field: string) => isPartOf(name, field)
    const otherwise = isPartOf(name, '_customFields') ? CUSTOM_FIELDS_TAB : defaultTab
    const tab = tabs.find((tab) => registry[tab]?.some(isHere)) ?? otherwise
    wrong[tab] ??= new Set()
    wrong[tab].add(registry[tab]?.find(isHere) ?? name)
  }
  return Object.fromEntries(Object.entries(wrong).map(([tab, fields]) => [tab, fields.size]))
}

function errorsOnNoTab(errors: FieldErrors, registry: Registry) {
  const fields = [...Object.values(registry).flat(), '_customFields']
  return listErrors(errors).filter(({ name }) => !fields.some((field) => isPartOf(name, field)))
}
