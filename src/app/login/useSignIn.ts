import { useRef, useState } from 'react'
import { isSameUser, type SessionUser, useDatabase } from '../../core/database.ts'
import { useUser } from '../../core/user.tsx'
import { discardSharedInput, hasUnsavedInputInAnyTab } from '../../ui/stack/leaving.ts'
import type { MfaMode } from './sessionUser.ts'
import {
  type Credentials,
  discoverServer,
  passwordDigest,
  requestMailCode,
  type Server,
  SignInError,
  serverAt,
  signIn,
  typedServer,
} from './signIn.ts'

interface SignInValues {
  username: string
  password: string
  /** Only set if the user has typed the server's address. */
  apiUrl?: string
}

export interface SecondFactor {
  mode: MfaMode
  /** How many codes the server has refused. */
  refusals: number
}

const domainOf = (email: string) => email.split('@')[1]?.toLowerCase()

/** Signs in: finds the server, sends the credentials, and asks for a second factor if the account has one. */
export function useSignIn() {
  const db = useDatabase()
  const isPageKept = !!useUser()
  const [loading, setLoading] = useState(false)
  const [error, setError] = useState<SignInError['type'] | null>(null)
  const [secondFactor, askForCode] = useState<SecondFactor | null>(null)
  /** The user who has signed in, but must first decide whether to discard the unsaved text of the previous user. */
  const [successor, setSuccessor] = useState<SessionUser | null>(null)
  /**
   * The credentials, which are sent again with the second factor. An empty code tells the server that the user has
   * cancelled.
   */
  const attempt = useRef<Credentials & { server?: Server; isAddressTyped?: boolean }>({
    username: '',
    passwordHash: '',
    mfaCode: null,
  })

  /** After success `loading` stays true until the signed-in screens replace the page. */
  async function run(findServer: () => Promise<Server | undefined> | Server | undefined) {
    setError(null)
    setLoading(true)
    try {
      const server = await findServer()
      if (!server) throw new SignInError('ADDRESS')
      const { username, passwordHash, mfaCode } = attempt.current
      attempt.current.server = server
      const user = await signIn(server, { username, passwordHash, mfaCode })
      if (await wouldDiscardInput(user)) {
        setLoading(false)
        askForCode(null)
        setSuccessor(user)
      } else await enter(user)
    } catch (failure) {
      if (!(failure instanceof SignInError)) console.error('Login Error:', failure)
      const refusal = failure instanceof SignInError ? failure : new SignInError('UNKNOWN')
      setLoading(false)
      const { mfaMode: mode } = refusal
      const isCodeRefused = !!attempt.current.mfaCode
      askForCode((before) => (mode ? { mode, refusals: isCodeRefused ? (before?.refusals ?? 0) + 1 : 0 } : null))
      // Users who have not typed an address cannot correct it.
      const isUnexplained = refusal.type === 'ADDRESS' && !attempt.current.isAddressTyped
      if (!mode) setError(isUnexplained ? 'UNAVAILABLE' : refusal.type)
      if (mode === 'MAIL') void requestMailCode(attempt.current.server!, attempt.current.username)
    }
  }

  async function enter(user: SessionUser) {
    sessionStorage.removeItem('currentTimeSettings')
    // All tabs watch this document, so this signs in all of them.
    await db.modifyLocal('usermeta', () => ({ user }))
  }

  /** Tabs keep the unsaved text of an ended session until another user signs in. */
  async function wouldDiscardInput(user: SessionUser) {
    const { endedUser } = (await db.getLocal('usermeta')) ?? {}
    return !!endedUser && !isSameUser(endedUser, user) && (await hasUnsavedInputInAnyTab())
  }

  /**
   * Returns the server of the ended session if a tab has kept its page. Another address of the same server would count
   * as another user, whose sign-in clears the page.
   */
  async function serverToContinue(username: string) {
    const { endedUser } = (await db.getLocal('usermeta')) ?? {}
    // On plain http a crashed tab cannot be told from one with unsaved text.
    const isKept = isPageKept || (!!navigator.locks && (await hasUnsavedInputInAnyTab()))
    if (!endedUser || !isKept) return undefined
    // Not every user has an e-mail address.
    const isColleague = !endedUser.email || domainOf(endedUser.email) === domainOf(username)
    return isColleague ? serverAt(endedUser.baseUrl) : undefined
  }

  return {
    loading,
    error,
    secondFactor,
    /** Set while the user must decide. */
    unsavedInput: successor && {
      discard: () => {
        discardSharedInput()
        void enter(successor)
      },
      keep: () => setSuccessor(null),
    },
    submit: ({ username, password, apiUrl }: SignInValues) => {
      const name = username.trim()
      attempt.current = {
        ...attempt.current,
        isAddressTyped: apiUrl !== undefined,
        username: name,
        passwordHash: passwordDigest(password),
      }
      return run(async () => {
        if (apiUrl !== undefined) return typedServer(apiUrl)
        return (await serverToContinue(name)) ?? discoverServer(name)
      })
    },
    submitCode: async (mfaCode: string) => {
      attempt.current.mfaCode = mfaCode
      await run(() => attempt.current.server)
      attempt.current.mfaCode = null
    },
    leaveCode: () => {
      attempt.current.mfaCode = ''
      askForCode(null)
    },
  }
}
