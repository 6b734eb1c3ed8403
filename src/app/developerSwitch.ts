const KEY = 'tnw-dev-batchmode-enabled'
const TIME_KEY = `${KEY}-timestamp`
const DAY = 24 * 3600 * 1000

/**
 * While the key exists (despite its name), queries are sent separately instead of in batches, which makes the network
 * log easier to read.
 */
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

/** Provides the switch to the console and the debug page. It turns itself off after a day. */
export function installDeveloperSwitch() {
  Object.assign(window, { dev })
  const since = Date.parse(localStorage.getItem(TIME_KEY) ?? '')
  if (dev.batchModeDisabled && since < Date.now() - DAY) dev.toggleBatchMode()
}
