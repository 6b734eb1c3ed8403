import { Component, type ReactNode } from 'react'
import { CrashAlert } from './CrashAlert.tsx'

interface Props {
  /** The children are shown again when this value changes. */
  place?: string
  /** Closes the drawer that the boundary belongs to. */
  onClose?: () => void
  children: ReactNode
}

interface State {
  crash?: { error: unknown }
  place?: string
}

/**
 * Catches errors of the screens below it. Each page and each drawer has its own, so that the others keep what the user
 * has typed.
 */
export class CrashBoundary extends Component<Props, State> {
  state: State = {}

  static getDerivedStateFromError = (error: unknown): State => ({ crash: { error } })
  static getDerivedStateFromProps = ({ place }: Props, shown: State): State | null =>
    place === shown.place ? null : { place, crash: undefined }

  render() {
    const { crash } = this.state
    const { onClose, children } = this.props
    return crash ? <CrashAlert error={crash.error} onClose={onClose} /> : children
  }
}
