// Measures the speed of the built page in a real browser, with the sandbox server in a separate process.
import { spawn } from 'node:child_process'
import { on } from 'node:events'
import { readFile } from 'node:fs/promises'
import { availableParallelism, loadavg } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import { runnerImport } from 'vite'
import * as inPage from './benchPage.mjs'
import { findChromium } from './chromium.mjs'

const root = join(import.meta.dirname, '..')
// Builds and loads the production version.
process.env.NODE_ENV = 'production'
// `npm run bench` uses its own build folder, so that the files of `npm start` do not change.
const built = join(root, process.argv[2])
const LIST = '/t-1/more/entity/customer'
/** With few records and its usual columns. */
const SHORT_LIST = '/t-1/more/entity/supplier'
const FIRST_ROW = '[data-index] [role=gridcell]'
/** The first line of the widget with the user's most important numbers. */
const HOME = '[data-widget=relevantWidget] dd > a'
/** In euros, with a price group that allows editing. */
const LONG_OFFER = { code: 3, waehrungCode: 1, preisgruppe: 1 }
/** The name in the panel beside the page of a customer. */
const FACTS = 'section[aria-label="Vorschau"] h2'
/** The text of a mail that is being written. */
const EDITOR = '[role=dialog] [contenteditable=true]'
const FILLED = 'form input[name=street]:enabled:not([value=""])'
/** How much slower an average office notebook is than a developer's machine. */
const NOTEBOOK = 4

/**
 * The measurements run in this order, each on the page that the previous one has left. To add one, add an entry. `how`
 * explains the method if the name does not. A measurement without a budget is only reported.
 */
const figures = [
  {
    name: 'First rows of a list of 100,000 records with 20 columns, after the click',
    unit: 'ms',
    budget: 300,
    measure: ({ page }) =>
      medianOf(5, async () => {
        await page.goto('/t-1/more')
        await page.getByRole('main').getByRole('link', { name: 'Kunden' }).waitFor()
        return page.evaluate(inPage.clickToRows, 'Kunden')
      }),
  },
  {
    name: 'Delay of the next rows while the user scrolls at 1,000 px/s',
    unit: 'ms',
    budget: 1,
    measure: async ({ page }) => {
      const waited = page.evaluate(inPage.timeWithoutRows, 6000)
      await page.mouse.move(700, 500)
      for (let turn = 0; turn < 60; turn++) {
        await page.mouse.wheel(0, 100)
        await page.waitForTimeout(95)
      }
      return waited
    },
  },
  {
    name: 'First rows after a click on another sort order',
    unit: 'ms',
    budget: 80,
    how: "without the server's time",
    measure: ({ page }) =>
      medianOf(3, (run) =>
        page.evaluate(inPage.choiceToRows, {
          selector: '[role=columnheader] button',
          text: ['Ort', 'PLZ', 'Straße'][run],
        }),
      ),
  },
  {
    name: 'First rows after a click on a filter',
    unit: 'ms',
    budget: 100,
    how: "without the server's time",
    measure: ({ page }) =>
      medianOf(3, async (run) => {
        const text = ['Handwerk', 'Industrie', 'Privatkunden'][run]
        const time = await page.evaluate(inPage.choiceToRows, { selector: '[role=treeitem]', text })
        await page.getByRole('treeitem', { name: text }).click()
        return time
      }),
  },
  {
    name: 'Memory for 10,000 loaded rows',
    unit: 'MB',
    budget: 60,
    measure: async ({ page, heap }) => {
      const before = await heap()
      await page.evaluate(inPage.loadRows, 10_000)
      return (await heap()) - before
    },
  },
  {
    name: 'Another page of rows in a list with 10,000 loaded rows',
    unit: 'ms',
    how: 'processor time, including rendering',
    measure: ({ page, processorTime }) =>
      medianOf(7, (run) =>
        processorTime(['Script', 'RecalcStyle', 'Layout'], () => page.evaluate(inPage.showRow, 10_050 + run * 100)),
      ),
  },
  {
    name: 'Longest frame while scrolling through 10,000 rows at 4,000 px/s',
    unit: 'ms',
    budget: 17,
    measure: ({ page }) => medianOf(3, () => longestFrame(page, { speed: 4000, seconds: 5 })),
  },
  {
    name: 'The same with all 20 columns in sight',
    unit: 'ms',
    budget: 17,
    measure: ({ page }) =>
      withAllColumns(page, () => medianOf(3, () => longestFrame(page, { speed: 4000, seconds: 5 }))),
  },
  {
    name: 'Longest frame at 15,000 px/s with all 20 columns in sight',
    unit: 'ms',
    budget: 33,
    measure: ({ page }) =>
      withAllColumns(page, () => medianOf(3, () => longestFrame(page, { speed: 15_000, seconds: 3 }))),
  },
  {
    name: 'Missing frames of 60 per second at 15,000 px/s with all 20 columns in sight',
    unit: '',
    budget: 1,
    measure: ({ page }) =>
      withAllColumns(page, async () => {
        const { rate } = await page.evaluate(inPage.scrollFrames, { speed: 15_000, seconds: 3 })
        return Math.max(0, 60 - rate)
      }),
  },
  {
    name: 'Blank part of a list while scrolling at 15,000 px/s',
    unit: '%',
    budget: 5,
    measure: ({ page }) => page.evaluate(inPage.whiteShare, { speed: 15_000, seconds: 3 }),
  },
  {
    name: 'Start to the sign-in page',
    unit: 'ms',
    budget: 300,
    measure: async ({ page }) => {
      const context = await stranger(page)
      return medianOf(9, () => openPage(context, 'input[type=password]', () => window.seenAt))
    },
  },
  {
    name: 'Start with a signed-in user to the frame of the page',
    unit: 'ms',
    budget: 500,
    measure: ({ page }) => medianOf(9, () => openPage(page.context(), 'header nav', () => window.seenAt)),
  },
  {
    name: 'Start with a signed-in user to the home page',
    unit: 'ms',
    budget: 1000,
    measure: ({ page }) => medianOf(9, () => openPage(page.context(), HOME, () => window.seenAt)),
  },
  {
    name: 'Start with a signed-in user to the home page on a slow machine',
    unit: 'ms',
    budget: 1800,
    measure: ({ page }) =>
      medianOf(5, () => openPage(page.context(), HOME, () => window.seenAt, { slowness: NOTEBOOK })),
  },
  {
    name: 'Start with a signed-in user to the first rows of a list',
    unit: 'ms',
    budget: 800,
    measure: ({ page }) =>
      medianOf(9, () => openPage(page.context(), FIRST_ROW, () => window.seenAt, { address: LIST })),
  },
  {
    name: 'First rows of a list with an empty cache and 40 ms to the server',
    unit: 'ms',
    budget: 800,
    measure: ({ page }) =>
      medianOf(9, () => openPage(page.context(), FIRST_ROW, () => window.seenAt, { address: SHORT_LIST, latency: 40 })),
  },
  {
    name: 'Largest movement of an element while the home page loads',
    unit: 'px',
    budget: 1,
    measure: ({ page }) => medianOf(3, () => openPage(page.context(), HOME, () => window.moved, { wait: 1000 })),
  },
  {
    name: 'Scripts of the sign-in page',
    unit: 'kB',
    budget: 250,
    how: 'gzip, including the texts of one language',
    measure: async ({ page }) => {
      const scripts = await openPage(await stranger(page), 'input[type=password]', inPage.loadedScripts)
      return { value: await sizeOf(scripts), note: listOf(scripts) }
    },
  },
  {
    name: 'Scripts of the home page',
    unit: 'kB',
    budget: 500,
    how: 'gzip; new screens do not change them, see tools/firstLoad.ts',
    measure: async ({ page }) => {
      const scripts = await openPage(page.context(), HOME, inPage.loadedScripts)
      return { value: await sizeOf(scripts), note: listOf(scripts) }
    },
  },
  {
    name: 'Scripts that load afterwards when the browser is idle',
    unit: 'kB',
    how: 'gzip, for the most common screens',
    measure: async ({ page }) => {
      const first = await openPage(page.context(), HOME, inPage.loadedScripts)
      const all = await openPage(page.context(), HOME, inPage.loadedScripts, { wait: 4000 })
      return sizeOf(all.filter((script) => !first.includes(script)))
    },
  },
  {
    name: 'Memory not released after switching between two lists 20 times',
    unit: 'MB',
    budget: 5,
    how: 'users have the page open all day',
    measure: async ({ page, heap }) => {
      const goTo = async (name) => {
        await page.getByRole('link', { name: 'Control Center' }).click()
        await page.getByRole('main').getByRole('link', { name }).click()
        await page.locator(FIRST_ROW).first().waitFor()
        await page.waitForTimeout(100)
      }
      const goBackAndForth = async (times) => {
        for (let time = 0; time < times; time++) {
          await goTo('Lieferanten')
          await goTo('Kunden')
        }
        return heap()
      }
      return -(await goBackAndForth(2)) + (await goBackAndForth(20))
    },
  },
  {
    name: 'Opening a menu',
    unit: 'ms',
    budget: 50,
    measure: async ({ page }) => {
      await page.reload()
      await page.locator(FIRST_ROW).first().waitFor()
      return medianOf(7, () =>
        toPaint(page, { event: 'click', selector: '[role=menu] [role=menuitem]' }, async () => {
          await page.getByRole('button', { name: 'Optionen' }).click()
        }),
      )
    },
  },
  {
    name: 'Opening a dialog',
    unit: 'ms',
    budget: 50,
    measure: async ({ page }) => {
      await page.locator('[data-index="1"]').click()
      return medianOf(7, () =>
        toPaint(page, { event: 'click', selector: '[role=dialog] button' }, async () => {
          await page.getByRole('button', { name: 'Löschen', exact: true }).click()
        }),
      )
    },
  },
  {
    name: 'Preview of the next record after the arrow key',
    unit: 'ms',
    budget: 60,
    measure: async ({ page }) => {
      await page.goto(LIST)
      await page.locator(FIRST_ROW).first().waitFor()
      await page.locator('[data-index="1"]').click()
      return medianOf(9, async (run) => {
        await page.waitForTimeout(400)
        const cells = page.locator(`[data-index="${run + 2}"] [role=gridcell]`)
        const name = await cells.filter({ hasText: /./ }).first().innerText()
        const wanted = { event: 'keydown', selector: 'section[aria-busy] h2', text: name.toLowerCase() }
        const time = page.evaluate(inPage.eventToPaint, wanted)
        // The page must be listening before the key is pressed.
        await page.waitForTimeout(100)
        await page.keyboard.press('ArrowDown')
        return time
      })
    },
  },
  {
    name: 'Next mail of a mailbox after the arrow key',
    unit: 'ms',
    budget: 100,
    measure: async ({ page }) => {
      await page.goto('/t-1/more/entity/mailboxContent')
      await page.locator('[data-index="1"]').click({ position: { x: 500, y: 10 } })
      return medianOf(9, async (run) => {
        await page.waitForTimeout(400)
        const sender = await page.locator(`[data-index="${run + 2}"] [aria-colindex="4"]`).innerText()
        const wanted = { event: 'keydown', selector: 'section [title="Absender"] + *', text: sender.toLowerCase() }
        const time = page.evaluate(inPage.eventToPaint, wanted)
        await page.waitForTimeout(100)
        await page.keyboard.press('ArrowDown')
        return time
      })
    },
  },
  {
    name: 'Answering a mail of 4 MB, until the user can type',
    unit: 'ms',
    budget: 1000,
    measure: async ({ page, server }) => {
      const bodyHtml = `<table>${`<tr><td>${'Messwert '.repeat(20)}</td></tr>`.repeat(21_000)}</table>`
      const mail = { code: 9001, art: 'EINGEHEND_HTML', betreff: 'Protokoll', from: 'anna@kunde.example', bodyHtml }
      await server('put', 'eMail', { ...mail, datum: '2099-01-01T00:00:00Z' })
      await page.goto('/t-1/more/entity/eMail')
      await page.getByRole('row').filter({ hasText: 'Protokoll' }).first().click()
      return medianOf(5, () =>
        toPaint(page, { event: 'click', selector: EDITOR }, async () => {
          await page.getByRole('button', { name: 'Antworten' }).first().click()
        }),
      )
    },
  },
  {
    name: 'A key in this answer',
    unit: 'ms',
    budget: 16,
    how: 'script, styles and layout',
    measure: async ({ page, processorTime }) => {
      await page.getByRole('button', { name: 'Antworten' }).first().click()
      await page.locator(EDITOR).click()
      return keystroke(page, processorTime, 'Vielen Dank')
    },
  },
  {
    name: 'Customer with contacts after the third letter in the search',
    unit: 'ms',
    budget: 1000,
    measure: async ({ page }) => {
      // The sandbox creates the contacts of all customers at the first access.
      await page.goto('/t-1/customers/1')
      await page.locator('section[aria-label=Ansprechpartner] b').first().waitFor()
      await page.getByRole('button', { name: 'Schließen' }).click()
      // The code of the customer page loads when the browser is idle.
      await page.waitForTimeout(4000)
      return medianOf(5, async () => {
        await page.getByRole('combobox').pressSequentially('kl')
        await page.getByRole('option').first().waitFor()
        const wanted = { event: 'input', selector: 'section[aria-label=Ansprechpartner] b' }
        const time = page.evaluate(inPage.eventToPaint, wanted)
        await page.waitForTimeout(100)
        await page.keyboard.press('i')
        await page.getByRole('option').first().waitFor()
        await page.keyboard.press('Enter')
        await time
        await page.getByRole('button', { name: 'Schließen' }).click()
        return time
      })
    },
  },
  {
    name: 'Next of several customers after the click',
    unit: 'ms',
    budget: 300,
    measure: async ({ page }) => {
      const ids = [1, 2, 3, 4, 5, 6]
      await page.goto(`/t-1/customers/1?${ids.map((id) => `ids=${id}`).join('&')}`)
      await page.locator('[data-record]').first().waitFor()
      const title = page.locator(FACTS)
      const names = []
      for (const _ of ids) {
        await page.waitForTimeout(700)
        names.push(await title.innerText())
        await page.getByRole('button', { name: 'Weiter' }).click()
      }
      // After the last one, the first comes again.
      return medianOf(5, async (run) => {
        await page.waitForTimeout(500)
        const wanted = { event: 'click', selector: FACTS, text: names[run + 1].toLowerCase() }
        return toPaint(page, wanted, () => page.getByRole('button', { name: 'Weiter' }).click(), false)
      })
    },
  },
  {
    name: 'Typing a letter in the search of the Control Center',
    unit: 'ms',
    budget: 16,
    how: 'scripts, styles and layout',
    measure: async ({ page, processorTime }) => {
      await page.getByRole('link', { name: 'Control Center' }).click()
      await page.getByPlaceholder('Funktionen, Module').click()
      return keystroke(page, processorTime, 'angebote')
    },
  },
  {
    name: 'Form with editable values after the click on a row',
    unit: 'ms',
    budget: 200,
    measure: async ({ page }) => {
      await page.goto(LIST)
      await page.locator(FIRST_ROW).first().waitFor()
      return medianOf(7, (run) =>
        toPaint(page, { event: 'dblclick', selector: FILLED }, async () => {
          await page.locator(`[data-index="${run + 2}"]`).dblclick()
        }),
      )
    },
  },
  {
    name: 'Closing a form until the list can be used',
    unit: 'ms',
    budget: 50,
    measure: ({ page }) =>
      medianOf(5, async (run) => {
        await page.waitForTimeout(400)
        await page.locator(`[data-index="${run + 2}"]`).dblclick()
        await page.locator(FILLED).waitFor()
        await page.waitForTimeout(400)
        const time = page.evaluate(inPage.eventToFree, { event: 'keydown', selector: FILLED })
        // The page must be listening before the key is pressed.
        await page.waitForTimeout(100)
        await page.keyboard.press('Escape')
        return time
      }),
  },
  {
    name: 'Saving a form until the list can be used',
    unit: 'ms',
    budget: 300,
    measure: ({ page }) =>
      medianOf(5, async (run) => {
        await page.waitForTimeout(400)
        await page.locator(`[data-index="${run + 2}"]`).dblclick()
        await page.locator(FILLED).fill(`Neue Straße ${run}`)
        const save = page.getByRole('button', { name: 'Speichern' })
        const time = page.evaluate(inPage.eventToFree, { event: 'click', selector: FILLED })
        await save.click()
        return time
      }),
  },
  {
    name: 'First form on a slow machine',
    unit: 'ms',
    budget: 400,
    measure: ({ page }) => medianOf(3, async (run) => (await firstForm(page.context(), 10 + run)).form),
  },
  {
    name: 'Another tab of the first form on a slow machine',
    unit: 'ms',
    budget: 100,
    how: 'clicked a second after the form appeared',
    measure: ({ page }) => medianOf(3, async (run) => (await firstForm(page.context(), 15 + run)).tab),
  },
  {
    name: 'Results of a picker after the last letter',
    unit: 'ms',
    budget: 150,
    measure: async ({ page }) => {
      await page.goto(`${LIST}/details/1?openTab=erp`)
      await page.getByRole('button', { name: 'Provisionär' }).click()
      await page.getByRole('option').first().waitFor()
      return medianOf(5, async (run) => {
        const text = ['ber', 'bus', 'köh', 'sch', 'mül'][run]
        await page.keyboard.press('Control+a')
        const time = page.evaluate(inPage.eventToPaint, { event: 'keydown', selector: '[role=option]', text })
        await page.keyboard.type(text, { delay: 100 })
        return time
      })
    },
  },
  {
    name: 'Typing a letter in a form with 150 fields',
    unit: 'ms',
    budget: 16,
    how: 'scripts, styles and layout; src/masks/fields/fields.test.tsx checks that no other field is redrawn',
    measure: async ({ page, processorTime, server }) => {
      for (let code = 1000; code < 1150; code++) {
        const field = { code, fieldNumber: code, index: code, name: `Feld ${code}`, fieldType: 'TEXT' }
        await server('put', 'customFieldDefinition', { ...field, tableType: 'KUNDEN' })
      }
      await page.goto(`${LIST}/details/1`)
      await page.getByRole('tab', { name: 'Individuell' }).click()
      await page.getByRole('textbox', { name: 'Feld 1020' }).click()
      return keystroke(page, processorTime, 'Wartungsvertrag')
    },
  },
  {
    name: 'Positions of an offer with 1,000 positions after the click on their tab',
    unit: 'ms',
    budget: 500,
    measure: async ({ page, server }) => {
      // Old offers are read-only.
      await server('put', 'offer', { ...LONG_OFFER, eingefroren: false, abgeschlossen: false })
      await page.goto(`/t-1/more/entity/offer/details/${LONG_OFFER.code}`)
      return medianOf(5, async () => {
        await page.getByRole('tab', { name: 'Texte' }).click()
        await page.waitForTimeout(400)
        const open = () => page.getByRole('tab', { name: 'Positionen' }).click()
        return toPaint(page, { event: 'click', selector: '[data-column=longtext]' }, open, false)
      })
    },
  },
  {
    name: 'Longest frame while scrolling through 1,000 positions at 4,000 px/s',
    unit: 'ms',
    budget: 50,
    measure: ({ page }) => {
      const scroller = '[role=grid]:has([data-column=longtext])'
      return medianOf(3, () => longestFrame(page, { scroller, speed: 4000, seconds: 3 }))
    },
  },
  {
    name: 'Typing a letter in one of 1,000 positions',
    unit: 'ms',
    budget: 16,
    how: 'scripts, styles and layout',
    measure: async ({ page, processorTime }) => {
      await page.locator('[data-column=longtext]').nth(5).click()
      return keystroke(page, processorTime, 'Förderstrecke')
    },
  },
  {
    name: 'PDF of an offer with 200 positions after a change of its options',
    unit: 'ms',
    budget: 500,
    measure: async ({ page, server }) => {
      await server('put', 'offer', { ...LONG_OFFER, code: 4, positionen: positions(200) })
      await page.goto('/t-1/more/entity/offer/details/4')
      await page.getByRole('button', { name: 'PDF-Ansicht' }).click()
      await page.getByRole('button', { name: 'Einstellungen anzeigen' }).click()
      await page.getByRole('button', { name: 'Belegangaben' }).click()
      await page.getByText('Gesamt/€').first().waitFor()
      return medianOf(7, () => page.evaluate(inPage.optionToPaper, 'Telefonnummer'))
    },
  },
  {
    name: 'Calendar: week of 14 people after the click',
    unit: 'ms',
    budget: 200,
    how: 'only the visible part; the rest of a long day follows',
    measure: async ({ page, server }) => {
      await fillCalendar(server)
      await openCalendar(page)
      return medianOf(5, () => showRange(page, 'Arbeitswoche', 'week'))
    },
  },
  {
    name: 'Calendar: month with 1,000 appointments after the click',
    unit: 'ms',
    budget: 300,
    measure: async ({ page }) => {
      await openCalendar(page)
      return medianOf(5, () => showRange(page, 'Monat', 'month'))
    },
  },
  {
    name: 'Calendar: longest frame while dragging an appointment in a week of 14 people',
    unit: 'ms',
    budget: 33,
    measure: async ({ page }) => {
      await openCalendar(page, 'week-5')
      return medianOf(3, async () => {
        await page.waitForTimeout(500)
        const { x, y } = await page.locator(CARD).first().boundingBox()
        await page.mouse.move(x + 20, y + 10)
        await page.mouse.down()
        await page.mouse.move(x + 40, y + 10)
        const longest = page.evaluate(inPage.longestFrameFor, 1000)
        for (let step = 0; step < 60; step++) await page.mouse.move(x + 40 + step * 12, y + 10 + step)
        const time = await longest
        await page.keyboard.press('Escape')
        await page.mouse.up()
        return time
      })
    },
  },
  {
    name: "Calendar: time until a colleague's change is visible",
    unit: 'ms',
    budget: 1000,
    measure: async ({ page, server }) => {
      await openCalendar(page, 'week-7')
      return medianOf(5, async (run) => {
        await page.waitForTimeout(1000)
        const start = Date.now()
        await server('put', 'appointment', appointmentOf(0, new Date(), `Verschoben ${run}`))
        // Locators check only every half second after a while.
        await page.waitForFunction(inPage.isSomeCalled, [CARD, `Verschoben ${run}`])
        return Date.now() - start
      })
    },
  },
  {
    name: "Calendar: longest frame during a colleague's change",
    unit: 'ms',
    budget: 50,
    how: 'in a page whose requests are not recorded',
    measure: async ({ page, server }) => {
      const evaluate = await openUnrecorded(page)
      return medianOf(5, async (run) => {
        const longest = evaluate(`(${inPage.longestFrameFor})(1500)`)
        await server('put', 'appointment', appointmentOf(0, new Date(), `Geändert ${run}`))
        const time = await longest
        if (!(await evaluate(`document.body.innerText.includes('Geändert ${run}')`)))
          throw new Error('It did not appear.')
        return time
      })
    },
  },
  {
    name: 'Calendar: fields of a new appointment after the click on a free day',
    unit: 'ms',
    budget: 100,
    measure: async ({ page }) => {
      await page.goto(`/t-1/more/calendar?users=${TEAM}&view=week-5&date=2040-01-02`)
      await page.locator('[data-day]').first().waitFor()
      await page.waitForTimeout(4000)
      return medianOf(5, () =>
        toPaint(page, { event: 'click', selector: '[role=dialog] input' }, () =>
          page
            .locator('[data-day]')
            .first()
            .click({ position: { x: 50, y: 200 } }),
        ),
      )
    },
  },
  {
    name: 'Vacation: year of 50 people after the click',
    unit: 'ms',
    budget: 500,
    measure: async ({ page, server }) => {
      await openAbsences(page, server)
      return medianOf(5, async () => {
        const year = { event: 'click', selector: 'main section:nth-child(6) b' }
        const time = await toPaint(page, year, () => page.getByRole('tab', { name: 'Jahr' }).click())
        await page.getByRole('tab', { name: 'Monat' }).click()
        await page.waitForTimeout(500)
        return time
      })
    },
  },
  {
    name: 'Project times: day with 30 entries after the key that selects it',
    unit: 'ms',
    budget: 200,
    measure: async ({ page, server }) => {
      await openDayOfHours(page, server)
      const day = page.getByRole('textbox', { name: 'Tag' })
      return medianOf(5, async () => {
        await day.press('ArrowDown')
        await page.waitForTimeout(500)
        const last = { event: 'keydown', selector: 'main li:nth-child(30)' }
        return toPaint(page, last, () => day.press('ArrowUp'), false)
      })
    },
  },
  {
    name: 'First text editor of a visit',
    unit: 'ms',
    budget: 1000,
    measure: async ({ page, server }) => {
      const problembeschreibung = `<p>Text</p>${'<p>Die Anlage steht seit heute Morgen still.</p>'.repeat(2100)}`
      const ticket = { iD: 99_000, titel: 'Langer Text', creationDate: '2099-01-01T00:00:00Z' }
      await server('put', 'ticket', { ...ticket, problembeschreibung })
      await page.goto('/t-1/more/entity/ticket')
      await page.locator('[data-index]').nth(1).click()
      return openEditor(page)
    },
  },
  {
    name: 'Another text editor',
    unit: 'ms',
    budget: 200,
    measure: ({ page }) =>
      medianOf(5, async (run) => {
        await page
          .locator('[data-index]')
          .nth(run + 2)
          .click()
        await page.waitForTimeout(500)
        return openEditor(page)
      }),
  },
  {
    name: 'Typing a letter in a text of 100 kB',
    unit: 'ms',
    budget: 16,
    how: 'scripts, styles and layout',
    measure: async ({ page, processorTime }) => {
      await page.locator('[data-index]').first().click()
      await page.waitForTimeout(500)
      await openEditor(page)
      return keystroke(page, processorTime, 'Wartungsvertrag')
    },
  },
  {
    name: 'Reply with the quoted mail, ready for typing, after the click',
    unit: 'ms',
    budget: 1000,
    measure: async ({ page }) => {
      await page.goto('/t-1/more/entity/eMail')
      await page.locator('[data-index]').nth(5).click()
      const answer = page.getByRole('button', { name: 'Antworten', exact: true }).first()
      return medianOf(5, async () => {
        await answer.waitFor()
        const selector = '[role=dialog] [contenteditable=true]:focus'
        const time = await toPaint(page, { event: 'click', selector }, () => answer.click(), false)
        await page.getByRole('dialog').getByRole('button', { name: 'Schließen' }).first().click()
        await page.getByRole('dialog').waitFor({ state: 'detached' })
        return time
      })
    },
  },
  {
    name: 'Longest frame while scrolling through a PDF of 200 pages at 4,000 px/s',
    unit: 'ms',
    budget: 50,
    measure: async ({ page, server }) => {
      await openHandbook(page, server)
      return longestFrame(page, { speed: 4000, seconds: 5, scroller: PDF_SCROLLER })
    },
  },
  {
    name: 'Memory not released after opening the PDF five more times',
    unit: 'MB',
    budget: 5,
    measure: async ({ page, heap }) => {
      const readAgain = async () => {
        await page.locator('[data-index]').nth(1).click()
        await page.locator(PDF_SCROLLER).waitFor({ state: 'detached' })
        await page.locator('[data-index]').first().click()
        await page.locator(PDF_SCROLLER).waitFor()
        await longestFrame(page, { speed: 4000, seconds: 1, scroller: PDF_SCROLLER })
      }
      await readAgain()
      const before = await heap()
      for (let time = 0; time < 5; time++) await readAgain()
      return (await heap()) - before
    },
  },
  {
    name: 'Rendering 200 text fields',
    unit: 'ms',
    budget: 20,
    how: 'on the page that shows all controls',
    measure: async ({ page }) => {
      const { serveSpecimen } = await load('e2e/specimen.ts')
      const specimen = await serveSpecimen()
      const tab = await page.context().newPage()
      await tab.goto(specimen.address)
      const time = await medianOf(7, async () => {
        await tab.getByRole('button', { name: '200 Felder zeichnen' }).click()
        return Number(await tab.getByRole('status').last().textContent())
      })
      await specimen.close()
      return time
    },
  },
  {
    name: 'Creating the query of a list with all fields of a customer',
    unit: 'ms',
    budget: 1,
    measure: async () => {
      const { buildListQuery } = await load('src/data/request.ts')
      const { entityDefinitions } = await load('src/model/index.ts')
      const fields = Object.entries(entityDefinitions.customer.fieldDefinitions).filter(([, { entity }]) => !entity)
      const data = Object.fromEntries(fields.map(([name]) => [name, null]))
      return medianOf(51, (run) => {
        const start = performance.now()
        // A known query would come from the cache.
        buildListQuery({ untyped: true, entity: 'customer', data, operationName: `List${run}` }, 100)
        return performance.now() - start
      })
    },
  },
]

const longestFrame = async (page, scrolling) => (await page.evaluate(inPage.scrollFrames, scrolling)).longest

/** Makes the window as wide as the list, because only visible columns are drawn. */
async function withAllColumns(page, measure) {
  const before = page.viewportSize()
  const hidden = await page.evaluate(() => {
    const { scrollWidth, clientWidth } = document.querySelector('[role=grid]')
    return scrollWidth - clientWidth
  })
  await page.setViewportSize({ ...before, width: before.width + hidden })
  await page.waitForTimeout(500)
  const result = await measure()
  await page.setViewportSize(before)
  return result
}

const CARD = '[data-event] button'
const FIRST_APPOINTMENT = 100_000
/** Everything with a calendar: colleagues and resources. */
const TEAM = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 901, 902, 903]

const appointmentOf = (index, start, titel) => ({
  code: FIRST_APPOINTMENT + index,
  titel,
  datumVon: start.toISOString(),
  datumBis: new Date(+start + 36e5).toISOString(),
  benutzerCode: TEAM[index % TEAM.length],
  parentCode: 0,
  ganztags: false,
  farbenCode: index % 5,
  teilnehmer: [],
})

/** Adds 1,000 appointments to this month, the same number for each member of the team. */
async function fillCalendar(server) {
  const now = new Date()
  const titles = ['Angebot besprechen', 'Wartung', 'Abnahme', 'Schulung']
  for (let index = 0; index < 1000; index++) {
    const start = new Date(now.getFullYear(), now.getMonth(), 1 + ((index >> 2) % 28), 8 + (index % 4) * 2)
    await server('put', 'appointment', appointmentOf(index, start, titles[index % 4]))
  }
}

/** Opens a day with 30 booked times. */
async function openDayOfHours(page, server) {
  const day = `${new Date().getFullYear() + 1}-03-10`
  for (let index = 0; index < 30; index++) {
    const at = (minutes) => new Date(Date.parse(`${day}T05:00Z`) + (index * 15 + minutes) * 60_000).toISOString()
    const hours = { erfassungArt: 'VON_BIS', datumUhrzeitVon: at(0), datumUhrzeitBis: at(15), anzahl: 0.25, pause: 0 }
    const entry = { datum: `${day}T00:00:00Z`, benutzerCode: 1, projectCode: 1 + index, bemerkung: `Montage ${index}` }
    await server('put', 'timeTracking', { code: 90_000 + index, ...entry, ...hours })
  }
  await page.goto('/t-1/more/timetracking')
  await page.getByRole('tab', { name: 'Projektzeit' }).click()
  await page.getByRole('textbox', { name: 'Tag' }).click()
  await page.keyboard.press('Home')
  await page.keyboard.type(day.split('-').toReversed().join(''))
  await page.getByText('Montage 29').waitFor()
}

/** Opens the absences of a department with 50 people, each with 30 days of absence this year. */
async function openAbsences(page, server) {
  const year = new Date().getFullYear()
  for (let person = 0; person < 50; person++) {
    const benutzerCode = 2000 + person
    const name = { vorname: 'Anna', nachname: `Werk ${person}`, anzeigename: `Anna Werk ${person}` }
    const kind = { benutzerArt: 'BENUTZER', abteilung: 'Werk 2', ausgeschieden: false }
    await server('put', 'user', { code: benutzerCode, ...name, ...kind })
    for (let day = 0; day < 30; day++) {
      const datum = new Date(Date.UTC(year, (person + (day >> 4) * 6) % 12, 1 + (day % 28))).toISOString()
      await server('put', 'vacation', { code: 50_000 + person * 30 + day, benutzerCode, datum, menge: 1 })
    }
  }
  await page.goto('/t-1/more/vacation')
  await page.getByRole('button', { name: 'Benutzer hinzufügen' }).click()
  await page.getByRole('tab', { name: 'Abteilungen' }).click()
  await page.getByRole('treeitem', { name: 'Werk 2' }).click()
  await page.keyboard.press('Escape')
  await page.waitForTimeout(1000)
}

async function openCalendar(page, range = 'agenda') {
  await page.goto(`/t-1/more/calendar?users=${TEAM}&view=${range}`)
  await page
    .getByRole('button', { name: /Angebot besprechen/ })
    .first()
    .waitFor()
  await page.waitForTimeout(1000)
}

/**
 * Opens the address of a page once more, without Playwright: it records every response, which takes two frames after a
 * long one. Returns a function that evaluates an expression in the new page.
 */
async function openUnrecorded(page) {
  const browser = await page.context().browser().newBrowserCDPSession()
  const { browserContextId } = await browser.send('Target.createBrowserContext')
  const target = { url: page.url(), browserContextId, width: 1440, height: 900 }
  const { targetId } = await browser.send('Target.createTarget', target)
  const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: false })
  const waiting = new Map()
  browser.on('Target.receivedMessageFromTarget', ({ message }) => {
    const { id, result } = JSON.parse(message)
    waiting.get(id)?.(result)
  })
  const send = (method, params) =>
    new Promise((resolve) => {
      const id = waiting.size + 1
      waiting.set(id, resolve)
      browser.send('Target.sendMessageToTarget', { sessionId, message: JSON.stringify({ id, method, params }) })
    })
  const evaluate = async (expression) =>
    (await send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true })).result.value
  const appears = async (selector) => {
    while (!(await evaluate(`!!document.querySelector('${selector}')`))) await setTimeout(100)
  }
  for (const [selector, text] of [
    ['input[type=text], input[type=email]', 'demo@musterwerk.example'],
    ['input[type=password]', 'demo'],
  ]) {
    await appears(selector)
    await evaluate(`document.querySelector('${selector}').focus()`)
    await send('Input.insertText', { text })
  }
  await send('Input.dispatchKeyEvent', { type: 'keyDown', key: 'Enter', code: 'Enter', text: '\r' })
  await appears(CARD)
  await setTimeout(3000)
  return evaluate
}

/** Measures the time from the click on a tab to its appointments, then returns to the agenda. */
async function showRange(page, name, arrangement) {
  const time = page.evaluate(inPage.eventToPaint, {
    event: 'click',
    selector: `[data-arrangement=${arrangement}] [data-event]`,
  })
  await page.getByRole('tab', { name, exact: true }).click()
  await time
  await page.getByRole('tab', { name: 'Agenda' }).click()
  await page.waitForTimeout(500)
  return time
}

/**
 * Opens the start page in a new tab, waits for an element and for `wait` ms, and reads a value from the page. With a
 * latency in ms, the browser knows no files.
 */
async function openPage(context, selector, read, { wait = 0, slowness = 1, address = '/', latency = 0 } = {}) {
  const tab = await context.newPage()
  await slowDown(tab, slowness)
  if (latency) await moveAway(tab, latency)
  await tab.addInitScript(inPage.watchStart, selector)
  await tab.goto(address)
  await tab.waitForFunction(() => window.seenAt)
  await tab.waitForTimeout(wait)
  const result = await tab.evaluate(read)
  await tab.close()
  return result
}

/**
 * Measures the first form in a new tab after its idle phase, and the first change of the form's tab. The record stays
 * locked for a while.
 */
async function firstForm(context, row) {
  const tab = await context.newPage()
  await tab.goto(LIST)
  await tab.locator(FIRST_ROW).first().waitFor()
  await tab.waitForTimeout(4000)
  await slowDown(tab, NOTEBOOK)
  const form = await toPaint(
    tab,
    { event: 'dblclick', selector: FILLED },
    () => tab.locator(`[data-index="${row}"]`).dblclick(),
    false,
  )
  await tab.waitForTimeout(1000)
  // The tabs of the form itself: hidden tab panels contain further ones.
  const chosen = 'form [role=tablist]:not([role=tabpanel] *) [aria-selected=true]'
  const next = await toPaint(
    tab,
    { event: 'click', selector: chosen, text: 'erp' },
    () => tab.getByRole('tab', { name: 'ERP' }).click(),
    false,
  )
  await tab.close()
  return { form, tab: next }
}

/** Measures the time from the click on a description beside its list until the user can type. */
async function openEditor(page) {
  const text = page.locator('[data-self-saving] p').first()
  await text.waitFor()
  return toPaint(page, { event: 'click', selector: '[contenteditable=true]:focus' }, () => text.click(), false)
}

const PDF_SCROLLER = ':has(> * > .pdfViewer > .page)'

async function openHandbook(page, server) {
  const address = `${new URL(page.url()).origin}/api/file/preview?id=sample-1-Handbuch.pdf`
  const fileInfos = { fileEntityFilename: 'Handbuch.pdf', previewMimeType: 'application/pdf', previewUrl: address }
  const document = { code: 99_000, documentParentCode: 0, infofensterName: '', datum: '2099-01-01T00:00:00Z' }
  await server('put', 'document', { ...document, notiz: 'Handbuch', fileInfos })
  // Without a PDF, because selecting the other document must load its PDF again.
  await server('put', 'document', { ...document, code: 99_001, datum: '2098-01-01T00:00:00Z', notiz: 'Leer' })
  await page.goto('/t-1/more/entity/document')
  await page.locator('[data-index]').first().click()
  await page.locator(PDF_SCROLLER).waitFor()
  await page.waitForTimeout(1000)
}

/** A browser context without a signed-in user. */
const stranger = (page) =>
  page
    .context()
    .browser()
    .newContext({ baseURL: new URL(page.url()).origin, locale: 'de-DE' })

async function slowDown(page, rate) {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate })
}

/** Empties the cache of the browser, and delays all responses. */
async function moveAway(page, latency) {
  const session = await page.context().newCDPSession(page)
  await session.send('Network.enable')
  await session.send('Network.clearBrowserCache')
  const throughput = { downloadThroughput: -1, uploadThroughput: -1 }
  await session.send('Network.emulateNetworkConditions', { offline: false, latency, ...throughput })
}

/** Measures the time from an action until its result is painted. Escape then reverts it for the next run. */
async function toPaint(page, wanted, act, isRepeated = true) {
  const time = page.evaluate(inPage.eventToPaint, wanted)
  await act()
  await time
  if (!isRepeated) return time
  await page.waitForTimeout(300)
  await page.keyboard.press('Escape')
  await page.waitForTimeout(400)
  return time
}

const positions = (count) =>
  Array.from({ length: count }, (_, index) => ({
    __typename: 'Position',
    code: 900_001 + index,
    posCode: 0,
    positionsArt: 'STANDARD',
    langtext: `Schaltschrank ${index}, anschlussfertig montiert und geprüft.`,
    anzahl: 1 + index,
    einheit: 'Stk.',
    einzelpreis: 99.95,
    mwst: 19,
    customFields: [],
  }))

async function keystroke(page, processorTime, text) {
  await page.keyboard.type(text, { delay: 50 })
  const time = await processorTime(['Script', 'RecalcStyle', 'Layout'], () => page.keyboard.type(text, { delay: 100 }))
  return time / text.length
}

/** The compressed size of built scripts in kB. */
async function sizeOf(scripts) {
  let size = 0
  for (const script of scripts) size += gzipSync(await readFile(join(built, 'assets', script))).length
  return size / 1000
}

/** The names of scripts without the hash of the build. */
const listOf = (scripts) =>
  `${scripts.length} files: ${scripts.map((name) => name.replace(/-.{8}\.js$/, '')).join(' ')}`

/** Loads a module of the program. */
const load = async (file) => (await runnerImport(join(root, file), { configFile: false, logLevel: 'error' })).module

/** Returns the median and the first value, which matters for things that users open once a day. */
async function medianOf(runs, measure) {
  const values = []
  for (let run = 0; run < runs; run++) values.push(await measure(run))
  const [first] = values
  return { value: values.sort((a, b) => a - b)[Math.floor(runs / 2)], first }
}

/** Signs in, returns to the home page, and shows every column of the list. This also warms up the caches. */
async function prepare(page, origin) {
  await page.goto(origin)
  await page.getByRole('textbox').first().fill('demo@musterwerk.example')
  await page.locator('input[type=password]').fill('demo')
  await page.keyboard.press('Enter')
  await page.waitForURL(/\/t-\d+\//)
  for (let visit = 0; visit < 2; visit++) {
    await page.goto(origin)
    await page.waitForTimeout(2500)
  }
  await page.goto(LIST)
  await page.locator(FIRST_ROW).first().waitFor({ timeout: 120_000 })
  await page.getByRole('button', { name: 'Spalten' }).click()
  const choice = page.locator('.MuiPopover-paper')
  const tickAll = async () => {
    const missing = choice.getByRole('checkbox', { checked: false })
    while (await missing.count()) await missing.first().check()
  }
  await tickAll()
  for (const group of ['ERP', 'Sonstiges']) {
    await choice.getByRole('button', { name: group }).click()
    await tickAll()
    await choice.getByRole('button', { name: 'Zurück' }).click()
  }
  await page.keyboard.press('Escape')
  await page.waitForTimeout(2500)
}

async function toolsFor(page, origin) {
  const session = await page.context().newCDPSession(page)
  // Measures CPU time of the page's thread, which does not depend on other processes.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const metric = async (wanted) =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === wanted).value
  return {
    page,
    processorTime: async (kinds, act) => {
      const total = async () => {
        let seconds = 0
        for (const kind of kinds) seconds += await metric(`${kind}Duration`)
        return seconds * 1000
      }
      const before = await total()
      await act()
      return (await total()) - before
    },
    heap: async () => {
      await session.send('HeapProfiler.collectGarbage')
      return (await metric('JSHeapUsedSize')) / 1e6
    },
    server: (control, ...args) => fetch(`${origin}/sandbox/${control}`, { method: 'POST', body: JSON.stringify(args) }),
  }
}

/** Reads the address from the server's output. */
async function originOf({ stdout }) {
  for await (const [text] of on(stdout, 'data', { close: ['end'] })) {
    const [origin] = /http:\/\/localhost:\d+/.exec(text) ?? []
    if (origin) return origin
  }
  throw new Error('The preview server did not start.')
}

async function tooLong(name) {
  await setTimeout(120_000, undefined, { ref: false })
  throw new Error(`"${name}" took too long.`)
}

async function main() {
  // It has its own folder and port, so that `npm start` can keep running.
  const server = spawn(
    join(root, 'node_modules/.bin/vite'),
    ['preview', '--port', '0', '--outDir', built, '--bypass-lock'],
    { env: { ...process.env, CUSTOMERS: '100000' }, stdio: ['ignore', 'pipe', 'inherit'] },
  )
  process.on('exit', () => server.kill())
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1))
  const browser = await chromium.launch({
    executablePath: findChromium(),
    // Tools that control a browser request the source position of every function, for which V8 parses all scripts
    // again. Normal users do not have this cost.
    args: ['--js-flags=--no-enable-lazy-source-positions'],
  })
  try {
    const origin = await originOf(server)
    const viewport = { width: 1440, height: 900 }
    const context = await browser.newContext({ baseURL: origin, viewport, locale: 'de-DE' })
    const page = await context.newPage()
    await prepare(page, origin)
    const tools = await toolsFor(page, origin)
    // A pattern on the command line selects measurements by name: `npm run bench form`.
    const wanted = new RegExp(process.argv.slice(3).join(' '), 'i')
    for (const { name, unit, budget, how, measure } of figures.filter((figure) => wanted.test(figure.name))) {
      const result = await Promise.race([measure(tools), tooLong(name)]).catch((error) => {
        console.log(`           failed         ${name}: ${error.message.split('\n')[0]}`)
        process.exitCode = 1
      })
      if (result === undefined) continue
      const { value, first, note } = typeof result === 'number' ? { value: result } : result
      const written = (number) => number.toFixed(number < 10 ? 1 : 0)
      const ratio = budget ? (value / budget).toFixed(2) : ''
      const limit = budget ? `of ${budget}` : ''
      const remarks = [first !== undefined && `the first time ${written(first)}`, how, note].filter(Boolean).join('; ')
      console.log(
        `${ratio.padStart(5)}  ${written(value).padStart(5)} ${limit.padEnd(7)} ${unit}  ${name}${remarks && ` (${remarks})`}`,
      )
    }
    const load = loadavg()[0] / availableParallelism()
    if (load > 1)
      console.log(`The machine has ${load.toFixed(1)} times the work it can do: times are longer than usual.`)
  } finally {
    await browser.close()
    server.kill()
  }
}

await main()
