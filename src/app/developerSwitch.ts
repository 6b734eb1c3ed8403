const KEY = 'tnw-dev-batchmode-enabled'
const TIME_KEY = `${KEY}-timestamp`
const DAY = 24 * 3600 * 1000

/** While the key is there, despite its name, every question to the server travels alone: easier to read in the network log. */
const dev = {
  get batchModeDisabled() {
    return localStorage.getItem(KEY) !== null
  },
  toggleBatchMode() {
    if (dev.batchModeDisabled) {
      localStorage.removeItem(KEY)
      localStorage.removeItem(TIME_KEY)
    } else {
      localStorage.setItem(KEY, 'on')
      localStorage.setItem(TIME_KEY, new Date().toISOString())
    }
  },
}

/** Offers the switch to the console and to the debug page. Forgotten, it turns itself off after a day. */
export function installDeveloperSwitch() {
  Object.assign(window, { dev })
  const since = Date.parse(localStorage.getItem(TIME_KEY) ?? '')
  if (dev.batchModeDisabled && since < Date.now() - DAY) dev.toggleBatchMode()
}
