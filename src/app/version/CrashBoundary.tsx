import { Component, type ReactNode } from 'react'
import { CrashAlert } from './CrashAlert.tsx'

interface State {
  crash?: { error: unknown }
}

/** Catches errors of the screens, so that the session continues. */
export class CrashBoundary extends Component<{ children: ReactNode }, State> {
  state: State = {}

  static getDerivedStateFromError = (error: unknown): State => ({ crash: { error } })

  render() {
    const { crash } = this.state
    return crash ? <CrashAlert error={crash.error} /> : this.props.children
  }
}
