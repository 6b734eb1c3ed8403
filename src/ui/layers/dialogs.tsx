import { type ComponentType, createContext, type ReactNode, useEffect, useMemo, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { randomUuid } from '../../lib/text.ts'
import { useRequired } from '../../lib/useRequired.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { Dialog, DialogActions, DialogContent } from './Dialog.tsx'

interface ConfirmDialogProps {
  open: boolean
  title: ReactNode
  description: ReactNode
  confirmLabel?: string
  cancelLabel?: string
  /** Focuses the confirm button, so that Enter confirms. Use it only for harmless actions. */
  confirmFocused?: boolean
  className?: string
  onConfirm: () => void
  /** Also called for the close button, Escape and a click beside the dialog. */
  onCancel: () => void
}

interface AlertDialogProps {
  open: boolean
  title: ReactNode
  description: ReactNode
  closeLabel?: string
  onClose: () => void
}

type Asked<Props, Handlers extends keyof Props> = Omit<Props, 'open' | Handlers> & Partial<Pick<Props, Handlers>>

export interface DialogsApi {
  /** Asks a question. Resolves with true if the user confirms. `signal` closes it when it no longer applies. */
  confirm: (props: Asked<ConfirmDialogProps, 'onConfirm' | 'onCancel'>, signal?: AbortSignal) => Promise<boolean>
  /** Shows a message. Resolves when the user closes it. */
  alert: (props: Asked<AlertDialogProps, 'onClose'>) => Promise<void>
  /** Shows a custom dialog until `close` is called with its id. */
  open: <Props extends { open: boolean }>(component: ComponentType<Props>, props: Omit<Props, 'open'>) => { id: string }
  close: (id: string) => void
}

const DialogsContext = createContext<DialogsApi | undefined>(undefined)

export const useDialogs = () => useRequired(DialogsContext, 'useDialogs must be used within a <DialogsProvider>')

interface Entry {
  id: string
  open: boolean
  component: ComponentType<{ open: boolean }>
  props: object
}

/** Longer than the closing transition, in ms. */
const REMOVE_AFTER = 1000

/** Provides dialogs for all screens. A new dialog appears above the earlier ones. */
export function DialogsProvider({ children }: { children: ReactNode }) {
  const [entries, setEntries] = useState<Entry[]>([])
  useEffect(() => {
    if (entries.every(({ open }) => open)) return
    const timer = setTimeout(() => setEntries((old) => old.filter(({ open }) => open)), REMOVE_AFTER)
    return () => clearTimeout(timer)
  }, [entries])
  const api = useMemo<DialogsApi>(() => {
    const open: DialogsApi['open'] = (component, props) => {
      const id = randomUuid()
      setEntries((old) => [...old, { id, open: true, component: component as Entry['component'], props }])
      return { id }
    }
    const close = (id: string) =>
      setEntries((old) => old.map((entry) => (entry.id === id ? { ...entry, open: false } : entry)))
    return {
      open,
      close,
      confirm: (props, signal) =>
        new Promise((resolve) => {
          if (signal?.aborted) return resolve(false)
          const answer = (confirmed: boolean) => () => {
            if (confirmed) props.onConfirm?.()
            else props.onCancel?.()
            resolve(confirmed)
            close(id)
          }
          const { id } = open(ConfirmDialog, { ...props, onConfirm: answer(true), onCancel: answer(false) })
          signal?.addEventListener('abort', answer(false))
        }),
      alert: (props) =>
        new Promise((resolve) => {
          const onClose = () => {
            props.onClose?.()
            resolve()
            close(id)
          }
          const { id } = open(AlertDialog, { ...props, onClose })
        }),
    }
  }, [])
  return (
    <DialogsContext value={api}>
      {entries.map(({ id, open, component: Component, props }) => (
        <Component key={id} {...props} open={open} />
      ))}
      {children}
    </DialogsContext>
  )
}

export function ConfirmDialog({
  open,
  title,
  description,
  confirmLabel,
  cancelLabel,
  confirmFocused = false,
  className,
  onConfirm,
  onCancel,
}: ConfirmDialogProps) {
  const t = useT()
  return (
    <Dialog open={open} title={title} onClose={onCancel} className={className}>
      <DialogContent>{description}</DialogContent>
      <DialogActions>
        <BaseActionButton title={confirmLabel ?? t('INPUTS.YES')} onClick={onConfirm} autoFocus={confirmFocused} />
        <BaseActionButton title={cancelLabel ?? t('INPUTS.NO')} onClick={onCancel} autoFocus={!confirmFocused} />
      </DialogActions>
    </Dialog>
  )
}

function AlertDialog({ open, title, description, closeLabel, onClose }: AlertDialogProps) {
  const t = useT()
  return (
    <Dialog open={open} title={title} onClose={onClose}>
      <DialogContent>{description}</DialogContent>
      <DialogActions>
        <BaseActionButton title={closeLabel ?? t('ALERTS.BTN_OK')} onClick={onClose} autoFocus />
      </DialogActions>
    </Dialog>
  )
}
