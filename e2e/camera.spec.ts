/*
 * Chooses a file for a new letter, then takes a photo with a simulated camera and expects the
 * photo in the letter's preview. The browser is started with its own options for this, so no real
 * camera or permission prompt is involved.
 */
import { findChromium } from '../tools/chromium.mjs'
import { expect, signIn, test } from './support.ts'

// The first flag replaces the camera with a generated video stream, the second answers the
// browser's permission prompt.
test.use({
  viewport: { width: 1440, height: 900 },
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

test('a photographed document becomes a letter', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/letter/details/new?template=customer:1')
  // The wait starts before the click, otherwise the event could pass unnoticed.
  const chosen = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Datei wählen' }).click()
  await (await chosen).setFiles('README.md')
  const camera = page.getByRole('button', { name: 'Foto aufnehmen' })
  await camera.click()
  await page.getByRole('button', { name: 'Erteilen' }).click()
  const dialog = page.getByRole('region', { name: 'Foto aufnehmen' })
  // By default cameras take 640 × 480 pixels, too few to read a document.
  await expect
    .poll(() => dialog.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth))
    .toBeGreaterThan(640)
  await dialog.getByRole('button', { name: 'Foto aufnehmen' }).click()
  await expect(dialog).toHaveCount(0)
  await expect(page.getByRole('img', { name: 'camera.jpg' })).toBeInViewport({ ratio: 1 })
  // The subject is the file name without its ending: camera.jpg gives camera, although README.md
  // was chosen earlier.
  await expect(page.getByRole('textbox', { name: 'Betreff/Inhalt' })).toHaveValue('camera')
})
