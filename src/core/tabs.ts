import { BroadcastChannel, createLeaderElection } from 'broadcast-channel'
import { Subject } from 'rxjs'

export type TabChannel<T> = ReturnType<typeof createTabChannel<T>>

/** A channel to the other tabs of this browser, and one leader among the tabs that hold it open. */
export function createTabChannel<T>(name: string) {
  const channel = new BroadcastChannel<T>(name)
  const electionChannel = new BroadcastChannel(`${name}-leader`)
  const election = createLeaderElection(electionChannel)
  const messages = new Subject<T>()
  channel.addEventListener('message', (message) => messages.next(message))

  return {
    /** What the other tabs post; a tab never hears itself. */
    messages: messages.asObservable(),
    post: (message: T) => void channel.postMessage(message),
    /** Settles when this tab has become the leader. */
    leadership: election.awaitLeadership(),
    isLeader: () => election.isLeader,
    hasLeader: () => election.hasLeader(),
    /** What the browser does when the tab closes. */
    close: async () => {
      await Promise.all([channel.close(), electionChannel.close()])
    },
  }
}
