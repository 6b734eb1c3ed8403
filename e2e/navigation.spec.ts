import type { Page } from '@playwright/test'
import { expect, findings, headerIsWhole, signIn, smallTargets, storeSession, test, userButton } from './support.ts'

test.use({ viewport: { width: 1440, height: 900 } })

const section = (page: Page, name: string) => page.getByRole('navigation').getByRole('link', { name, exact: true })
const title = (page: Page, name: string | RegExp) => page.getByRole('heading', { level: 1, name })
const openMenu = async (page: Page) => {
  await userButton(page).click()
  return page.getByRole('dialog')
}

test.describe('the user can navigate', () => {
  test('with the mouse, and only the page is redrawn', async ({ page }) => {
    await signIn(page)
    await expect(title(page, 'Kunden')).toBeVisible()
    await expect(userButton(page)).toHaveText(/^\D+2$/)
    await headerIsWhole(page)
    await expect(page.getByRole('button', { name: 'Gehen' })).toBeVisible()
    const header = page.getByRole('banner')
    await expect(header.getByRole('link', { name: /Anwesend/ })).toBeVisible()
    await header.evaluate((element) => {
      const count = (records: unknown[]) => (element.dataset.changes = String(records.length))
      new MutationObserver(count).observe(element, { childList: true, subtree: true, characterData: true })
    })
    await section(page, 'Lieferanten').click()
    await expect(title(page, 'Lieferanten')).toBeVisible()
    await expect(section(page, 'Lieferanten')).toHaveAttribute('aria-current', 'page')
    await expect(section(page, 'Kunden')).not.toHaveAttribute('aria-current')

    await section(page, 'Control Center').click()
    await page.getByPlaceholder(/Funktionen/).fill('lieferan')
    await expect(page.getByRole('main').getByRole('link')).toHaveText(['Lieferanten'])
    await page.getByRole('main').getByRole('link').click()
    await expect(page).toHaveURL(/\/more\/entity\/supplier/)
    await expect(section(page, 'Control Center')).toHaveAttribute('aria-current', 'page')
    await page.getByRole('button', { name: 'Zurück' }).click()
    await expect(page.getByPlaceholder(/Funktionen/)).toBeVisible()
    await expect(header).not.toHaveAttribute('data-changes')
  })

  test('before a page has loaded, which then does not redirect back', async ({ page }) => {
    await page.addInitScript(() => {
      const timer = setInterval(() => {
        const link = document.querySelector<HTMLElement>('nav a[href$="/more"]')
        if (link) clearInterval(timer)
        link?.click()
      }, 1)
    })
    await signIn(page)
    await expect(page.getByPlaceholder(/Funktionen/)).toBeVisible()
    await page.waitForTimeout(1000)
    await expect(page).toHaveURL(/\/more$/)
  })

  test('with the keyboard', async ({ page }) => {
    await signIn(page)
    await section(page, 'Projekte').focus()
    await page.keyboard.press('Tab')
    await page.keyboard.press('Enter')
    const search = page.getByPlaceholder(/Funktionen/)
    await expect(search).toBeVisible()
    await search.fill('signat')
    await expect(page.getByRole('link', { name: 'Signaturen' }), 'from another tab').toBeVisible()

    await userButton(page).focus()
    await page.keyboard.press('Enter')
    const menu = page.getByRole('dialog')
    await expect(menu.getByRole('button', { name: 'Darstellung' })).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(menu).toBeHidden()
    await expect(userButton(page)).toBeFocused()

    await page.keyboard.press('Control+k')
    await page.keyboard.type('Stahlhandel')
    await expect(page.getByRole('option').first()).toContainText('Stahlhandel')
    await page.keyboard.press('Enter')
    await expect(title(page, /Stahlhandel/)).toBeVisible()
  })

  test('with the search, which also creates missing records', async ({ page }) => {
    await signIn(page, undefined, '/t-1/customers')
    await expect(title(page, 'Kunden')).toBeVisible()
    await page.keyboard.press('Control+k')
    await page.getByRole('button', { name: 'Neuer Kunde', exact: true }).click()
    await expect(page.getByRole('textbox', { name: 'Kurzname' })).toBeVisible()
    const search = page.getByRole('combobox', { name: 'Suchen' })
    await expect(search).toBeHidden()

    // The search also opens over a form, whatever the width of the window, and asks before it leaves the form.
    const name = page.getByRole('textbox', { name: 'Kurzname' })
    for (const width of [1440, 1100]) {
      await page.setViewportSize({ width, height: 900 })
      await name.fill('Neu')
      await page.keyboard.press('Control+k')
      // A click on a tab does not interrupt typing.
      await page.getByRole('tab', { name: 'Kunde' }).click()
      await expect(search).toBeFocused()
      // It finds a supplier, although the page shows customers.
      await page.keyboard.type('stahlhandel')
      await page.keyboard.press('Enter')
      await page.getByRole('button', { name: 'Fortfahren' }).click()
      await expect(name).toHaveValue('Neu')
    }
  })

  test.describe('with touch', () => {
    test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })

    test('on a phone', async ({ page }) => {
      await signIn(page, undefined, '/t-1/customers')
      await expect(title(page, 'Kunden')).toBeVisible()
      await section(page, 'Control Center').tap()
      await expect(section(page, 'Control Center')).toHaveAttribute('aria-current', 'page')
      await expect(page.getByRole('main').getByRole('link', { name: 'Artikel', exact: true })).toBeVisible()
      const suppliers = page.getByRole('main').getByRole('link', { name: 'Lieferanten' })
      // A tapped link stays hovered until the next tap, but looks as before.
      const look = () => suppliers.evaluate((link) => [link.matches(':hover'), getComputedStyle(link).color])
      const [, colour] = await look()
      await suppliers.evaluate((link) =>
        link.addEventListener('click', (event) => event.preventDefault(), { once: true }),
      )
      await suppliers.tap()
      expect(await look()).toEqual([true, colour])
      await suppliers.tap()
      // A list opened from here fills the screen.
      await expect(page.getByRole('navigation')).toBeHidden()
      await page.getByRole('button', { name: 'Zurück' }).tap()

      await section(page, 'Profil').tap()
      await page.getByRole('button', { name: 'Darstellung' }).tap()
      await expect(page.getByRole('heading', { name: 'Darstellung' })).toBeVisible()
      await page.getByText('Dunkel').tap()
      await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark')
      await page.goBack()
      await expect(page.getByRole('button', { name: 'Darstellung' })).toBeVisible()
      await section(page, 'Akten').tap()
      await expect(title(page, 'Kunden')).toBeVisible()
      expect(await findings(page)).toEqual([])

      await page.goto('/t-1/customers/1')
      await expect(page.getByRole('link', { name: /Aufgaben/ })).toBeVisible()
      await section(page, 'Akten').tap()
      await expect(title(page, 'Kunden'), 'a second tap leaves the file').toBeVisible()
    })
  })
})

test.describe('on a small phone', () => {
  test.use({ viewport: { width: 360, height: 740 }, hasTouch: true, isMobile: true })

  test('buttons in filters, fields and files are as wide as a finger', async ({ page }) => {
    await storeSession(page)
    for (const [path, name] of Object.entries({
      more: /^Favoriten/,
      'more/entity/customer': /^Entfernen/,
      'more/entity/customer/details/1': /@/,
      'more/entity/letter': /^Vergrößern/,
    })) {
      await page.goto(`/t-1/${path}`)
      if (path.endsWith('letter')) await page.getByRole('row', { name: 'Angebot' }).first().tap()
      await expect(page.getByRole('button', { name }).or(page.getByRole('link', { name })).first()).toBeVisible()
      await expect.poll(() => smallTargets(page, 'width'), path).toEqual([])
    }
  })
})

test.describe('on a phone in landscape', () => {
  test.use({ viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true })

  test('every page leaves its content most of the height, and fingers hit all buttons', async ({ page }) => {
    await storeSession(page)
    for (const [path, content] of Object.entries({
      home: page.getByRole('link', { name: /Aufgaben/ }),
      'more/calendar': page.getByRole('button', { name: /Donnerstag/ }),
      'more/timetracking': page.getByText('Soll', { exact: true }),
      'more/vacation': page.getByRole('heading', { name: new Date().toLocaleString('de', { month: 'long' }) }),
      'customers/1': page.getByRole('link', { name: /Aufgaben/ }),
      'more/profile': page.getByRole('button', { name: 'Darstellung' }),
    })) {
      await page.goto(`/t-1/${path}`)
      await expect(content.first(), path).toBeInViewport({ ratio: 1 })
      await expect.poll(() => smallTargets(page), path).toEqual([])
    }
  })

  test('a list keeps its search while the keyboard of a small upright phone is open', async ({ page }) => {
    await page.setViewportSize({ width: 360, height: 640 })
    await signIn(page, undefined, '/t-1/more/entity/customer')
    const search = page.getByRole('textbox', { name: 'Schnellsuche' })
    await search.tap()
    await page.setViewportSize({ width: 360, height: 300 })
    await page.keyboard.type('busch')
    await expect(search).toHaveValue('busch')
    await expect(search).toBeFocused()
  })
})

test('an address with unknown parts does not fail', async ({ page }) => {
  await signIn(page, undefined, '/t-1/more/entity/constructor')
  await expect(page.getByRole('heading', { name: '404 Not Found' })).toBeVisible()
  for (const id of [1, 'new']) {
    await page.goto(`/t-1/home/details/constructor/${id}`)
    await expect(page.getByRole('heading', { name: 'Diese Seite gibt es nicht' })).toBeVisible()
  }
})

test('the theme and the language change in every tab, but each tab keeps its tenant', async ({ page, context }) => {
  await signIn(page)
  const other = await context.newPage()
  await other.goto('/t-1/suppliers')
  await expect(title(other, 'Lieferanten')).toBeVisible()

  const menu = await openMenu(page)
  await menu.getByRole('radio', { name: 'Englisch' }).click()
  await expect(title(other, 'Suppliers')).toBeVisible()
  await menu.getByRole('button', { name: 'Appearance' }).click()
  await menu.getByRole('radio', { name: 'Dark' }).check()
  await menu.getByRole('radio', { name: 'Large' }).check()
  await expect(other.locator('html')).toHaveAttribute('data-theme', 'dark')
  await expect(other.locator('html')).toHaveCSS('font-size', '15.2px')

  await menu.getByRole('button', { name: 'Back', exact: true }).click()
  await menu.getByRole('button', { name: 'Current tenant' }).click()
  await menu.getByRole('searchbox').fill('service')
  await page.getByRole('button', { name: 'Musterwerk Service GmbH' }).click()
  await expect(page).toHaveURL(/\/t-2\//)

  // A change of tenant does not affect other tabs, which may contain unsaved changes. The address changes it.
  await expect(other).toHaveURL(/\/t-1\/suppliers/)
  await other.goto(page.url())
  await other.getByRole('button', { name: /^Profile/ }).click()
  await expect(other.getByRole('dialog').getByText('Musterwerk Service GmbH')).toBeVisible()
})

test('changing the language while a page opens loads the texts of all its screens', async ({ page, context }) => {
  await signIn(page)
  const other = await context.newPage()
  await other.goto('/t-1/home')
  // Until the code of a later screen arrives, only the texts of the first load are available.
  await other.route(/assets\/en-/, async (route) => {
    await other.waitForTimeout(4000)
    await route.fallback()
  })
  await (await openMenu(page)).getByRole('radio', { name: 'Englisch' }).click()
  await other.getByRole('link', { name: 'Control Center' }).click()
  await other.getByRole('main').getByRole('link', { name: 'Suppliers' }).click()
  await expect(other.getByRole('columnheader', { name: 'Street' })).toBeVisible()
})

test('a larger zoom applies to lists immediately', async ({ page }) => {
  await signIn(page)
  // The open menu hides the list from the accessibility tree.
  const cell = page.locator('[role=gridcell]').nth(5)
  const sizes = () =>
    cell.evaluate((element) => [
      Number.parseFloat(getComputedStyle(element).fontSize),
      element.closest('[data-index]')!.getBoundingClientRect().height,
    ])
  await cell.waitFor()
  const [text, row] = (await sizes()) as [number, number]
  await userButton(page).click()
  await page.getByRole('button', { name: 'Darstellung' }).click()
  await page.getByRole('radio', { name: 'Groß', exact: true }).check()
  await expect(async () => {
    const [largeText, highRow] = (await sizes()) as [number, number]
    expect(largeText).toBeGreaterThan(text)
    expect(highRow).toBeGreaterThan(row)
  }).toPass({ timeout: 5000 })
})

test('a phone at a zoom of 200 % has all buttons within its width', async ({ page }) => {
  await page.setViewportSize({ width: 195, height: 422 })
  await storeSession(page)
  const screens = {
    home: page.getByRole('button', { name: 'Meine Termine' }),
    customers: page.getByRole('link', { name: 'Projekte' }),
    'more/entity/offer': page.getByRole('link', { name: 'Neu' }),
    'more/entity/task/details/1': page.getByRole('button', { name: 'Speichern' }),
    'more/calendar': page.getByRole('listitem').getByRole('button').first(),
    'more/profile': page.getByRole('button', { name: 'Abmelden' }),
  }
  for (const [path, last] of Object.entries(screens)) {
    await page.goto(`/t-1/${path}`)
    await last.waitFor()
    // Waits until the form has slid in.
    await expect.poll(() => page.evaluate(buttonsOutside), path).toEqual([])
  }
})

/** The names of controls beyond the edges, except for those in rows that scroll sideways. */
function buttonsOutside() {
  const isInRow = (element: Element) => {
    for (let parent = element.parentElement; parent; parent = parent.parentElement)
      if (parent.clientHeight < 100 && getComputedStyle(parent).overflowX === 'auto') return true
    return false
  }
  const isOutside = (element: Element) => {
    const { left, right, width } = element.getBoundingClientRect()
    return width > 1 && (left < -1 || right > innerWidth + 1)
  }
  return [...document.querySelectorAll('button, a, input')]
    .filter((element) => isOutside(element) && !isInRow(element))
    .map((element) => element.getAttribute('aria-label') ?? element.textContent)
}

test('forty companies can be distinguished, even one without a name', async ({ page }) => {
  await signIn(page, 'viele-mandanten@musterwerk.example')
  const menu = await openMenu(page)
  await menu.getByRole('button', { name: 'Aktueller Mandant' }).click()
  await expect(menu.getByRole('button', { name: /^Musterwerk/ })).toHaveCount(39)
  await menu.getByRole('searchbox').fill('mandant 17')
  await expect(menu.getByRole('button', { name: /^Musterwerk/ })).toHaveCount(0)
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/\/t-17\//)
})

test.describe('a second factor', () => {
  // Chromium logs every 401, and the server answers with one to ask for the code.
  test.use({ expectedErrors: [/401/] })
  const security = async (page: Page) => {
    const menu = await openMenu(page)
    await menu.getByRole('button', { name: 'Sicherheit' }).click()
    return menu
  }
  const code = (page: Page) => page.getByRole('textbox', { name: 'Zwei-Faktor-Authentifizierung' })

  test('is turned on with a correct code, is required when signing in, and can be turned off', async ({ page }) => {
    await signIn(page)
    await (await security(page)).getByRole('button', { name: 'Auth-App' }).click()
    await expect(page.getByRole('img', { name: 'JBSW Y3DP EHPK 3PXP' })).toBeVisible()
    await code(page).pressSequentially('654321')
    await expect(page.getByRole('alert')).toContainText('Der Code ist falsch')
    await expect(code(page)).toBeFocused()
    await expect(code(page)).toHaveValue('')
    await code(page).pressSequentially('123456')

    await expect(page.getByRole('button', { name: 'Login' })).toBeVisible()
    await page.getByLabel(/E-Mail/).fill('demo@musterwerk.example')
    await page.getByLabel(/Passwort/).fill('demo')
    await page.getByRole('button', { name: 'Login' }).click()
    await code(page).pressSequentially('123456')

    const menu = await security(page)
    await expect(menu.getByText('Der zweite Faktor ist aktiv: Auth-App')).toBeVisible()
    await menu.getByRole('button', { name: 'Abschalten' }).click()
    await page.getByRole('dialog').last().getByRole('button', { name: 'Abschalten' }).click()
    await expect(page.getByRole('button', { name: 'Login' })).toBeVisible()
    await signIn(page)
  })

  test('stays unchanged if the server refuses, and the user sees the reason', async ({ page }) => {
    await signIn(page, 'nur-lesen@musterwerk.example')
    const menu = await security(page)
    await menu.getByRole('button', { name: 'E-Mail' }).click()
    await expect(page.getByText('Ihr Administrator lässt das nicht zu.')).toBeVisible()
    await expect(menu.getByRole('button', { name: 'Auth-App' })).toBeEnabled()
  })
})

test('Back returns to the place and the tab of a page', async ({ page }) => {
  const main = page.getByRole('main')
  await signIn(page, undefined, '/t-1/more')
  await page.getByRole('tab', { name: 'Administration' }).click()
  for (const [width, path, name] of [
    [390, '/t-1/more', 'E-Mail-Vorlagen'],
    [390, '/t-1/customers/1', 'Rechnungen'],
    [1440, '/t-1/customers/1', 'Rechnungen'],
    [1440, '/t-1/home', /^Besuchsberichte/],
  ] as const) {
    await page.setViewportSize({ width, height: 400 })
    if (!page.url().endsWith(path)) await page.goto(path)
    const link = main.getByRole('link', { name }).first()
    await link.click()
    await expect(page).toHaveURL(/entity/)
    await expect(link).toBeHidden()
    await page.goBack()
    await expect(link).toBeInViewport()
  }
})

test.describe('notifications', () => {
  const mention = (id: number, parentObjectCode: number, more = {}) => ({
    id: `10000000-0000-4000-9000-${String(id).padStart(12, '0')}`,
    notificationType: 'MENTION',
    parentObjectType: 'KUNDE',
    parentObjectCode,
    ownerUserCode: 1,
    fromUserCode: 2,
    isRead: false,
    object: {
      __typename: 'Mention',
      id: `mention ${id}`,
      parentObjectType: 'KUNDE',
      parentObjectCode,
      parentObject: { __typename: 'Kunde', code: parentObjectCode, name: `Firma ${parentObjectCode}` },
    },
    ...more,
  })
  /** The number on the user's avatar, which a dialog hides from the accessibility tree. */
  const expectUnread = async (tabs: Page[], count: string) => {
    for (const tab of tabs)
      await expect(tab.getByRole('button', { name: /^Profil/, includeHidden: true })).toHaveText(
        new RegExp(`^\\D+${count}$`),
      )
  }

  test('appear, open their record and are marked as read in every tab', async ({ page, context, server }) => {
    await signIn(page)
    const other = await context.newPage()
    await other.goto('/t-1/suppliers')
    await expectUnread([page, other], '2')
    await server('put', 'notification', mention(1, 5))
    await server('put', 'notification', mention(2, 5))
    await expectUnread([page, other], '4')

    const menu = await openMenu(page)
    await menu.getByRole('button', { name: /^Firma 5/ }).click()
    // A mention opens the history of the record.
    await expect(page.getByRole('dialog').last().getByRole('region', { name: 'Historie' })).toBeVisible()
    await expectUnread([page, other], '2')

    await page.keyboard.press('Escape')
    await menu.getByRole('button', { name: 'Alle als gelesen markieren' }).click()
    await expectUnread([page, other], '')
  })

  test('of an unknown kind are shown, but not those about deleted records', async ({ page, server }) => {
    await signIn(page)
    await expectUnread([page], '2')
    await server('put', 'notification', mention(1, 5, { notificationType: 'FROM_THE_FUTURE', object: null }))
    await server(
      'put',
      'notification',
      mention(2, 6, { object: { __typename: 'Mention', id: 'x', parentObject: null } }),
    )
    await expectUnread([page], '3')
    await (await openMenu(page)).getByRole('link', { name: 'Alle Benachrichtigungen' }).click()

    const rows = page.getByRole('main').locator('[data-index]')
    await rows.filter({ hasText: 'kennt das Programm noch nicht' }).getByRole('button').click()
    await expect(page.getByText('Dazu lässt sich hier nichts öffnen.')).toBeVisible()
    await expectUnread([page], '2')

    // Scrolling loads older notifications.
    await expect(async () => {
      await rows.last().scrollIntoViewIfNeeded()
      await expect(page.getByRole('main').locator('[data-index="62"]')).toBeVisible({ timeout: 200 })
    }).toPass()
  })

  test.describe('that could not be loaded', () => {
    test.use({ expectedErrors: [/500/] })

    test('do not look as if there were none', async ({ page, server }) => {
      await server('fault', { on: 'GetLatestNotifications', status: 500 })
      await signIn(page, undefined, '/t-1/more/notifications')
      await page.getByRole('button', { name: 'Erneut versuchen' }).click()
      await expect(page.getByRole('main').locator('[data-index="0"]')).toBeVisible()
    })
  })
})

test('a missing background picture does not break the header', async ({ page, context }) => {
  await signIn(page)
  const menu = await openMenu(page)
  await menu.getByRole('button', { name: 'Darstellung' }).click()
  const file = (name: string, size: number) => ({ name, mimeType: 'image/png', buffer: Buffer.alloc(size) })
  const upload = menu.getByLabel('Eigenes Hintergrundbild hochladen')
  await upload.setInputFiles(file('riesig.png', 2_000_001))
  await expect(page.getByText('Das Bild ist größer als 2 MB.')).toBeVisible()
  await upload.setInputFiles(file('bild.bmp', 10))
  await expect(page.getByText(/'\.jpg', '\.jpeg', '\.gif', '\.png'/)).toBeVisible()

  await context.route(/api\/file\/download/, (route) => route.fulfill({ status: 200, body: '' }))
  await upload.setInputFiles(file('verloren.png', 10))
  await menu.getByRole('button', { name: 'verloren.png' }).click()
  await expect(menu.getByRole('button', { name: 'verloren.png' })).toHaveAttribute('aria-pressed', 'true')
  await page.keyboard.press('Escape')
  await expect(section(page, 'Kunden')).toBeVisible()
})

for (const colorScheme of ['light', 'dark'] as const)
  test(`the frame is accessible in the ${colorScheme} theme`, async ({ page }) => {
    await page.emulateMedia({ colorScheme })
    await signIn(page)
    await section(page, 'Control Center').click()
    await expect(page.getByPlaceholder(/Funktionen/)).toBeVisible()
    expect(await findings(page)).toEqual([])
    const menu = await openMenu(page)
    await expect(menu.getByRole('button', { name: 'Darstellung' })).toBeVisible()
    expect(await findings(page)).toEqual([])
    await menu.getByRole('button', { name: 'Darstellung' }).click()
    expect(await findings(page)).toEqual([])
  })
