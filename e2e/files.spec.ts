import { expect, signIn, test } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

test('documents are looked at with the arrow keys; one with several files is leafed through, also on the whole screen', async ({
  page,
  server,
  baseURL,
}) => {
  const put = (code: number, name: string, mimeType: string, documentParentCode = 0) => {
    const address = (path: string) => `${baseURL}/api/file/${path}?id=${encodeURIComponent(`sample-${code}-${name}`)}`
    return server('put', 'document', {
      code,
      documentParentCode,
      infofensterName: '',
      datum: `2099-01-01T00:00:${99 - (code % 100)}Z`,
      notiz: name.split('.')[0],
      notizHtml: `<p>Notiz zu ${name}</p>`,
      fileInfos: {
        fileEntityFilename: name,
        previewMimeType: mimeType,
        previewUrl: address('preview'),
        downloadUrl: address('download'),
      },
    })
  }
  await put(9050, 'Datenblatt.pdf', 'application/pdf')
  await put(9051, 'Halle.png', 'image/png')
  await put(9052, 'Schaden.jpg', 'image/jpeg', 9051)
  await signIn(page)
  await page.goto('/t-1/more/entity/document')

  const preview = page.getByRole('region', { name: 'Vorschau' })
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await page.getByRole('row').filter({ hasText: 'Datenblatt' }).first().click()
  await expect(preview.getByRole('region', { name: 'Datenblatt.pdf' }).getByText(/^1 \/ \d+$/)).toBeVisible()
  await expect(preview.getByText('Notiz zu Datenblatt.pdf')).toBeVisible()

  await page.keyboard.press('ArrowDown')
  await button('Schaden.jpg').click()
  await expect(preview.getByRole('img', { name: 'Schaden.jpg' })).toBeVisible()
  await expect(preview.getByText('2/2')).toBeVisible()

  await button('Vollbild').click()
  const screen = page.getByRole('dialog', { name: 'Schaden.jpg' })
  await expect(screen.getByRole('img', { name: 'Schaden.jpg' })).toBeVisible()
  await button('Nächste Datei').click()
  await expect(page.getByRole('dialog').getByRole('img', { name: 'Halle.png' })).toBeVisible()
  const download = page.waitForEvent('download')
  await button('Herunterladen').click()
  expect((await download).suggestedFilename()).toBe('Halle.png')
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(preview.getByRole('img', { name: 'Halle.png' })).toBeVisible()
})
