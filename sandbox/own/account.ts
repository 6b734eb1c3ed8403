// The signed-in user's notifications and second factor.
import { own } from '../context.ts'
import { list } from '../query.ts'

const qrCode =
  '/9j/4AAQSkZJRgABAQEASABIAAD/2wBDAAMCAgICAgMCAgIDAwMDBAYEBAQEBAgGBgUGCQgKCgkICQkKDA8MCgsOCwkJDRENDg8QEBEQCgwSExIQEw8QEBD/yQALCAABAAEBAREA/8wABgAQEAX/2gAIAQEAAD8A0s8g/9k='

export default {
  getNotifications: own((args, { store, user }) =>
    list(
      'notification',
      { ...args, filter: JSON.stringify([{ ownerUserCode: { $eq: user.code } }, ...JSON.parse(args.filter ?? '[]')]) },
      store,
    ),
  ),
  setNotificationRead: own(
    'notificationIds [InputNotificationKey], all Boolean',
    ({ notificationIds, all }, { store, user }) => {
      const ids = new Set(notificationIds?.map(({ entityId }: { entityId: string }) => entityId))
      for (const row of store.pointing('notification', 'ownerUserCode', user.code))
        if (!row.isRead && (all || ids.has(row.id)))
          store.put('notification', { ...row, isRead: true }, { by: user.code })
      return true
    },
  ),

  // Turning the second factor off applies immediately, turning it on after the first correct code. Users without rights
  // can do neither.
  updateUserMfaMode: own(({ input }, { sandbox, user }) => {
    if (!/1/.test(String(user.rechte))) return { ok: false, errorMessage: 'Ihr Administrator lässt das nicht zu.' }
    if (input.mfaMode === 'NORMAL') sandbox.store(1).put('user', { ...user, mfaMode: 'NORMAL' })
    return {
      ok: true,
      errorMessage: null,
      qrCodeBase64: input.mfaMode === 'TOKEN' ? qrCode : null,
      secret: input.mfaMode === 'TOKEN' ? 'JBSW Y3DP EHPK 3PXP' : null,
    }
  }),
  validateUserMfaMode: own(({ input }, { sandbox, user }) => {
    const ok = input.mfaCode === '123456'
    if (ok) sandbox.store(1).put('user', { ...user, mfaMode: input.mfaMode })
    return { ok, errorMessage: ok ? null : 'Falscher Code', errorCode: ok ? null : 'WRONG_CODE' }
  }),
}
