import { Component, type ReactNode } from 'react'
import { CrashAlert } from './CrashAlert.tsx'

interface State {
  crash?: { error: unknown }
}

/** What a screen throws ends here; the session around it goes on. */
export class CrashBoundary extends Component<{ children: ReactNode }, State> {
  state: State = {}

  static getDerivedStateFromError = (error: unknown): State => ({ crash: { error } })

  render() {
    const { crash } = this.state
    return crash ? <CrashAlert error={crash.error} /> : this.props.children
  }
}
