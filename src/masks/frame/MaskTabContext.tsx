import {
  createContext,
  type ReactNode,
  use,
  useCallback,
  useEffect,
  useId,
  useInsertionEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'
import { type FieldErrors, useFormContext } from 'react-hook-form'
import { isEqual, useStable } from '../../lib/equal.ts'
import { useRequired } from '../../lib/useRequired.ts'
import { type OpenEntries, OpenEntriesContext } from '../../ui/fields/openEntry.ts'
import { type FormError, isPartOf, listErrors } from '../saving/formErrors.ts'

/** The tab of the custom fields. */
export const CUSTOM_FIELDS_TAB = 'individual'

interface TabState {
  /** Names the elements of the tabs, of which another form can have the same. */
  id: string
  /** The active tab. */
  value: string
  onChange: (tab: string) => void
  /** The number of invalid fields on each tab. */
  errors: Record<string, number>
  /** The errors of fields that are on no tab. */
  errorsOutOfSight: FormError[]
  /** Assigns a field to a tab. Returns a function that removes it. */
  register: (tab: string, field: string) => () => void
}

const TabContext = createContext<TabState | undefined>(undefined)

interface MaskTabContextProps {
  /** Set if the caller controls the active tab. */
  value?: string
  /** The first active tab. Errors of fields on no tab count here. */
  defaultValue: string
  /** The existing tabs. If the active one disappears, the default tab becomes active. */
  tabs?: readonly { value: string }[]
  onChange?: (tab: string) => void
  children: ReactNode
}

export function MaskTabContext({ value: given, defaultValue, tabs, onChange, children }: MaskTabContextProps) {
  const id = useId()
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
    () => ({ id, value, onChange: choose, ...found, register: fields.register }),
    [id, value, choose, found, fields],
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

/** Assigns the fields below it to its tab. */
export function MaskTabPanelContext({ value, children }: { value: string; children: ReactNode }) {
  const { register } = useMaskTabContext()
  const state = useMemo(() => ({ value, register: (field: string) => register(value, field) }), [value, register])
  return <PanelContext value={state}>{children}</PanelContext>
}

/** Assigns a field to its tab, whether the tab is open or not. */
export function useFieldOfTab(name: string | undefined) {
  const register = use(PanelContext)?.register
  // An insertion effect, because React does not run ordinary effects in hidden tabs.
  useInsertionEffect(() => (name === undefined ? undefined : register?.(name)), [register, name])
}

type Registry = Record<string, readonly string[]>

/** The fields of each tab. A form mounts all its fields at once, so listeners are notified once for all of them. */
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

/** The errors of the surrounding form, including texts that are no values; empty outside a form. */
function useFormErrors() {
  const form = useFormContext() as ReturnType<typeof useFormContext> | null
  const subscribe = form?.subscribe
  const [errors, setErrors] = useState<FieldErrors>({})
  const openEntries = use(OpenEntriesContext)
  const [mistakes, setMistakes] = useState<FieldErrors>({})
  useEffect(() => openEntries.subscribe(() => setMistakes(mistakesOf(openEntries))), [openEntries])
  useEffect(
    // The library changes the errors in place. The copy is a new object, so that React notices the change.
    () => subscribe?.({ formState: { errors: true }, callback: (state) => setErrors({ ...state.errors }) }),
    [subscribe],
  )
  return useMemo(() => ({ ...errors, ...mistakes }), [errors, mistakes])
}

const mistakesOf = ({ all }: OpenEntries): FieldErrors =>
  Object.fromEntries(
    all().flatMap(({ name, mistake }) => (name && mistake ? [[name, { type: 'entry', message: mistake }]] : [])),
  )

/**
 * Counts the invalid fields of each tab, and the invalid rows of a list. A field on two tabs counts once, if possible on
 * the active tab.
 */
export function countErrors(errors: FieldErrors, registry: Registry, defaultTab: string, activeTab = defaultTab) {
  const tabs = [activeTab, ...Object.keys(registry)]
  const wrong: Record<string, Set<string>> = {}
  for (const { name } of listErrors(errors)) {
    const isHere = (field: string) => isPartOf(name, field)
    const otherwise = isPartOf(name, '_customFields') ? CUSTOM_FIELDS_TAB : defaultTab
    const tab = tabs.find((tab) => registry[tab]?.some(isHere)) ?? otherwise
    wrong[tab] ??= new Set()
    const field = registry[tab]?.find(isHere)
    const [row = ''] = (field && /^\.\d+/.exec(name.slice(field.length))) || []
    wrong[tab].add(field ? field + row : name)
  }
  return Object.fromEntries(Object.entries(wrong).map(([tab, fields]) => [tab, fields.size]))
}

function errorsOnNoTab(errors: FieldErrors, registry: Registry) {
  const fields = [...Object.values(registry).flat(), '_customFields']
  return listErrors(errors).filter(({ name }) => !fields.some((field) => isPartOf(name, field)))
}
