// The background pictures: three standard ones, and those that users have uploaded.
import { own } from '../context.ts'

const drawing = (from: string, to: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1600 900"><defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs><path fill="url(#a)" d="M0 0h1600v900H0z"/><path fill="#fff" opacity=".15" d="M0 0h1600L1100 90 700 30 300 110 0 50z"/><path opacity=".2" d="M0 620 420 380l380 300 350-200 450 260v160H0z"/></svg>`,
  )}`

const general = [
  ['hills', '#2b5876', '#4e9a80'],
  ['evening', '#8e5a2b', '#5b2a5e'],
  ['night', '#1c2540', '#3d4f7c'],
].map(([id = '', from = '', to = '']) => ({
  id,
  url: drawing(from, to),
  urlThumbnail: drawing(from, to),
  filename: `${id}.svg`,
}))

export default {
  getAppearance: own((_, { store, user }) => ({
    backgroundImagesGeneral: general,
    backgroundImagesTenant: [],
    backgroundImagesUser: store.all('appearanceBackgroundImage').filter(({ owner }) => owner === user.code),
    configuration: { selectedBackgroundImage: store.get('user', user.code)?.selectedBackgroundImage ?? null },
  })),
  modifyUserAppearanceConfiguration: own(
    'input UserApperanceConfigurationInput!',
    ({ input: { selectedBackgroundImage } }, { store, user }) => {
      store.put('user', { code: user.code, selectedBackgroundImage }, { silent: true })
      return { configuration: { selectedBackgroundImage } }
    },
  ),
  modifyAppearance: own(({ input: { add = [], remove = [] } }, { sandbox, store, user }) => {
    for (const id of remove) store.remove('appearanceBackgroundImage', id)
    for (const { fromTempFile } of add) {
      const file = sandbox.files.infos(fromTempFile)
      if (!file) continue
      const { downloadUrl: url, fileEntityFilename: filename } = file
      store.put('appearanceBackgroundImage', { url, urlThumbnail: url, filename, owner: user.code }, { silent: true })
    }
    return {}
  }),
}
