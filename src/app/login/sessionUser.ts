import type { SessionUser } from '../../core/database.ts'

const MFA_MODE_BY_CODE = ['NORMAL', 'TOKEN', 'MAIL'] as const
export type MfaMode = (typeof MFA_MODE_BY_CODE)[number]
export const mfaModeOf = (code: unknown) => MFA_MODE_BY_CODE[Number(code)] ?? 'NORMAL'

/** What the server answers to a successful sign-in. */
export interface LoginAnswer
  extends Pick<
    SessionUser,
    'benutzerCode' | 'benutzerRechte' | 'token' | 'refreshToken' | 'mandanten' | 'kundennummer'
  > {
  currentUser: {
    userRoles?: { code: number; name: string }[] | null
    vorname: string
    nachname: string
    zeichen: string
    anzeigename: string
    briefAnrede: string
    telefon: string
    eMail: string
    abteilung: string
    master: boolean
    senderMailaddresses: unknown
    kommtGehtMinimaleStartZeit?: number | null
    mfaMode?: number | null
    lieferantenCode: number
  }
}

/** The user as the session stores them. */
export function sessionUserOf({ currentUser, ...answer }: LoginAnswer, baseUrl: string): SessionUser {
  const { benutzerCode, benutzerRechte, token, refreshToken, mandanten, kundennummer } = answer
  const mfaMode = mfaModeOf(currentUser.mfaMode)
  return {
    benutzerCode,
    benutzerRechte,
    token,
    refreshToken,
    baseUrl,
    mandanten,
    kundennummer,
    roles: (currentUser.userRoles ?? []).map(({ code, name }) => ({ id: code, name })),
    firstName: currentUser.vorname,
    lastName: currentUser.nachname,
    shortName: currentUser.zeichen,
    displayName: currentUser.anzeigename,
    salutation: currentUser.briefAnrede,
    phone: currentUser.telefon,
    email: currentUser.eMail,
    departmentName: currentUser.abteilung,
    isMaster: currentUser.master,
    senderMailaddresses: currentUser.senderMailaddresses,
    kommtGehtMinimaleStartZeit: currentUser.kommtGehtMinimaleStartZeit,
    ...(mfaMode !== 'NORMAL' && { mfaMode }),
    supplierCode: currentUser.lieferantenCode,
  }
}
