import { useRef, useState } from 'react'
import { useDatabase } from '../../core/database.ts'
import {
  type Credentials,
  discoverServer,
  type MfaMode,
  passwordDigest,
  requestMailCode,
  type Server,
  SignInError,
  signIn,
  typedServer,
} from './signIn.ts'

interface SignInValues {
  username: string
  password: string
  /** Only when the server is not to be found by itself. */
  apiUrl?: string
}

export interface SecondFactor {
  mode: MfaMode
  /** How many codes the server has not taken, but asked for another. */
  refusals: number
}

/** The way into the program: find the server, sign in, and ask for a second factor where the account has one. */
export function useSignIn() {
  const db = useDatabase()
  const [loading, setLoading] = useState(false)
  const [error, setError] = useState<SignInError['type'] | null>(null)
  const [secondFactor, askForCode] = useState<SecondFactor | null>(null)
  /** What the second factor is sent with; also tells the server that the step was left (an empty code). */
  const attempt = useRef<Credentials & { server?: Server }>({ username: '', passwordHash: '', mfaCode: null })

  /** After a success the page stays as it is until the signed-in user replaces it. */
  async function run(findServer: () => Promise<Server | undefined> | Server | undefined) {
    setError(null)
    setLoading(true)
    try {
      const server = await findServer()
      if (!server) throw new SignInError(404)
      const { username, passwordHash, mfaCode } = attempt.current
      attempt.current.server = server
      const user = await signIn(server, { username, passwordHash, mfaCode })
      sessionStorage.removeItem('currentTimeSettings')
      // Every tab follows this document: from here on they are all signed in.
      await db.modifyLocal('usermeta', () => ({ user }))
    } catch (failure) {
      if (!(failure instanceof SignInError)) console.error('Login Error:', failure)
      const refusal = failure instanceof SignInError ? failure : new SignInError('UNKNOWN')
      setLoading(false)
      const { mfaMode: mode } = refusal
      const isCodeRefused = !!attempt.current.mfaCode
      askForCode((before) => (mode ? { mode, refusals: isCodeRefused ? (before?.refusals ?? 0) + 1 : 0 } : null))
      if (!mode) setError(refusal.type)
      if (mode === 'MAIL') void requestMailCode(attempt.current.server!, attempt.current.username)
    }
  }

  return {
    loading,
    error,
    secondFactor,
    submit: ({ username, password, apiUrl }: SignInValues) => {
      const name = username.trim()
      attempt.current = { ...attempt.current, username: name, passwordHash: passwordDigest(password) }
      return run(() => (apiUrl === undefined ? discoverServer(name) : typedServer(apiUrl)))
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
