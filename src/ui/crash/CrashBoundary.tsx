import { Component, type ReactNode } from 'react'
import { reportError } from '../../core/errorReporting.ts'
import { CrashAlert } from './CrashAlert.tsx'

interface Props {
  /** The children are shown again when this value changes. */
  place?: unknown
  /** Closes the drawer that the boundary belongs to. */
  onClose?: () => void
  /** Shown in place of small parts, such as a cell. By default, a message tells the user what to do. */
  fallback?: ReactNode
  children: ReactNode
}

interface State {
  crash?: { error: unknown }
  place?: unknown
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

  // The alert reports the error itself, because it shows the number of the report.
  componentDidCatch(error: unknown) {
    if (this.props.fallback) void reportError(error)
  }

  render() {
    const { crash } = this.state
    const { onClose, fallback, children } = this.props
    return crash ? (fallback ?? <CrashAlert error={crash.error} onClose={onClose} />) : children
  }
}
