import { Component, type ReactNode } from 'react'
import { CenteredLoader } from '../../ui/CenteredLoader.tsx'
import { CrashAlert } from './CrashAlert.tsx'
import { isChunkLoadError, reloadAfterChunkError } from './chunkReload.ts'

interface State {
  crash?: { error: unknown; isReloading: boolean }
}

/** What a screen throws ends here; the session around it goes on. */
export class CrashBoundary extends Component<{ children: ReactNode }, State> {
  state: State = {}

  static getDerivedStateFromError = (error: unknown): State => ({
    crash: { error, isReloading: isChunkLoadError(error) },
  })

  /** A missing script usually means that the server has a newer build: then the page is loaded again. */
  componentDidCatch(error: unknown) {
    if (isChunkLoadError(error) && !reloadAfterChunkError()) this.setState({ crash: { error, isReloading: false } })
  }

  render() {
    const { crash } = this.state
    if (!crash) return this.props.children
    return crash.isReloading ? <CenteredLoader /> : <CrashAlert error={crash.error} />
  }
}
