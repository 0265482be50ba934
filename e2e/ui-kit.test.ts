/*
 * Tries out the controls of a gallery page the way a keyboard, mouse or clipboard uses them, and
 * reads back the value or position that results. The tests cover focus, a dialog in a low window,
 * and the typing and pasting of numbers, text, dates and times. Each needs the gallery in its
 * first state: the weight is expected to be 68.2 again, although an earlier test leaves it at
 * 2.525. The page and its address are set by the callback of openGallery, so they can be used only
 * inside the tests.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { openGallery } from './support/gallery';

let page: Page;
let address: string;
openGallery((opened, gallery) => {
  page = opened;
  address = gallery.address;
});

/** What has the focus, when neither it nor its control shows a ring or the window has moved. */
function lostFocus(): string | null {
  // This function is sent into the page, so it can use nothing from this module. A label around
  // the field counts as its control, since the ring may be drawn there.
  const active = document.activeElement;
  const control = active?.closest('label') ?? active;
  const isRinged = [active, control].some(
    (element) => element && Number.parseFloat(getComputedStyle(element).outlineWidth) >= 2,
  );
  const isStill = document.body.scrollTop + scrollY === 0;
  // Null means that all is well. Otherwise the control's HTML is returned, so that a failed test
  // shows where the focus was lost.
  return isRinged && isStill ? null : (control?.outerHTML ?? 'nothing');
}

it('shows where the Tab key leads, and leaves the window in its place', async () => {
  // As in the application, where the pages scroll and the window never does.
  await page.setViewportSize({ width: 1440, height: 300 });
  // A body with hidden overflow can't be scrolled by hand, but the browser may still shift it to
  // bring a focused element into view. That shift is what lostFocus looks for.
  await page.addStyleTag({ content: 'body { overflow: hidden } #root { overflow: auto }' });
  const lost = [];
  const last = page.getByRole('combobox', { name: 'Metric' });
  while (!(await last.evaluate((element) => element === document.activeElement))) {
    await page.keyboard.press('Tab');
    lost.push(await page.evaluate(lostFocus));
  }
  // The empty list below would prove little if the last control were reached after a few steps.
  expect(lost.length).toBeGreaterThan(50);
  expect(lost.filter((control) => control !== null)).toEqual([]);
});

it("keeps the page range in a panel's header on one line", async () => {
  const range = await page.getByText('51–100 of 205').boundingBox();
  expect(range?.height).toBeLessThan(24);
});

it('keeps a dialog within a low window, its buttons in view', async () => {
  await page.getByRole('button', { name: 'Assign a template' }).click();
  // Made lower only after the dialog has opened, so the dialog has to adapt while it is shown.
  await page.setViewportSize({ width: 1440, height: 240 });
  const assign = page.getByRole('dialog').getByRole('button', { name: 'Assign', exact: true });
  // Without a box, y becomes -1 and the first check fails plainly.
  const { y, height } = (await assign.boundingBox()) ?? { y: -1, height: 0 };
  expect(y).toBeGreaterThan(0);
  expect(y + height).toBeLessThan(240);
});

it('understands numbers as they are written everywhere else, also when one is continued', async () => {
  const weight = page.getByRole('spinbutton', { name: 'Start weight' });
  const type = async (text: string) => {
    await page.keyboard.type(text);
    return weight.inputValue();
  };
  // The typed text on the left, the field's value on the right; an empty value means that it
  // wasn't taken as a number. A single mark before three digits separates thousands, so '1.500' is
  // 1500, while '82,5' is 82.5. Where both marks occur, the last one is the decimal mark:
  // '1.234.567,5' is 1234567.5.
  const readings = {
    // No numbers, and surely not 730 and 12.
    '7:30': '',
    '7h30': '',
    '1/2': '',
    '1½': '',
    '2x500': '',
    '5 to 8': '',
    '82;5': '',
    '80 kg': '80',
    '10 reps': '10',
    '8 sec 30': '',
    '€50': '50',
    '82,5': '82.5',
    '1.500': '1500',
    '1,900': '1900',
    '1,234,567.5': '1234567.5',
    '1.234.567,5': '1234567.5',
    '2.5': '2.5',
  };
  for (const [typed, value] of Object.entries(readings)) {
    await weight.press('ControlOrMeta+a');
    expect(await type(typed)).toBe(value);
  }
  // The loop ends with 2.5 in the field. Continued with 25 it is 2.525, although the same text
  // typed afresh would follow the rule for thousands and be 2525.
  await weight.blur();
  await weight.press('End');
  expect(await type('25')).toBe('2.525');
});

it('scrolls the page under the wheel, and leaves the number alone that has the focus', async () => {
  const weight = page.getByRole('spinbutton', { name: 'Start weight' });
  // The click gives the field the focus and leaves the pointer over it, which is where a browser
  // may let the wheel change a number.
  await weight.click();
  const top = async () => (await weight.boundingBox())?.y;
  const before = await top();
  await page.mouse.wheel(0, 50);
  await expect.poll(top).not.toBe(before);
  expect(await weight.inputValue()).toBe('68.2');
});

it('pastes a number as it is written elsewhere, and never makes one of two cells', async () => {
  const weight = page.getByRole('spinbutton', { name: 'Start weight' });
  const paste = async (text: string) => {
    await weight.press('ControlOrMeta+a');
    // The browser inserts nothing for a paste event made by a script, so a new value can only come
    // from the control's own handling.
    await weight.evaluate((field, copied) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text', copied);
      const event = { clipboardData, bubbles: true, cancelable: true };
      field.dispatchEvent(new ClipboardEvent('paste', event));
    }, text);
    return weight.inputValue();
  };
  expect(await paste('1.950,5 kcal')).toBe('1950.5');
  expect(await paste('2.450\n')).toBe('2450');
  // A tab stands between two cells, so nothing is taken and the 2450 from before stays. The line
  // break at the end of a single cell did no harm.
  expect(await paste('150,5\t80,2')).toBe('2450');
  // One undo leads from 2450 past 1950.5 to the value at the start, so both pastes count as one
  // step, and one redo brings back the last of them.
  for (const [key, value] of [
    ['z', '68.2'],
    ['y', '2450'],
  ]) {
    await weight.press(`ControlOrMeta+${key}`);
    expect(await weight.inputValue()).toBe(value);
  }
});

it('takes back what was typed into a long text at once', async () => {
  const note = page.getByRole('textbox', { name: 'Note', exact: true });
  const before = await note.inputValue();
  await note.press('ControlOrMeta+End');
  await page.keyboard.type(' Slept badly');
  expect(await note.inputValue()).toBe(`${before} Slept badly`);
  await note.press('ControlOrMeta+z');
  expect(await note.inputValue()).toBe(before);
});

it('takes a date as typed, no year of five digits, and none once all its parts are emptied', async () => {
  await page.getByText('On date').first().click();
  const lastDay = page.getByLabel('Last day');
  const summary = page.getByText(/^Every week Mo, We, Fr/);
  await lastDay.focus();
  await page.keyboard.type('15062027');
  expect(await summary.innerText()).toMatch(/until 15.06.2027$/);
  // Would be a fifth digit of the year, so the date has to stay as it is.
  await page.keyboard.type('1');
  expect(await summary.innerText()).toMatch(/until 15.06.2027$/);
  // Goes backwards from the year to the day: Backspace empties a part, ArrowLeft moves to the one
  // before it.
  for (const key of ['Backspace', 'ArrowLeft', 'Backspace', 'ArrowLeft', 'Backspace']) {
    await page.keyboard.press(key);
  }
  expect(await summary.innerText()).toMatch(/no end$/);
});

it('takes what is written with marks for what it says, although the browser passes over them', async () => {
  await page.getByText('On date').first().click();
  const lastDay = page.getByLabel('Last day');
  // The order counts, as an entry may build on the value left by the one before: '31.6.2027' keeps
  // 2026-12-31, and '3.12' takes over the year 2026. Object.entries would move a key that is a
  // plain integer to the front, but '041226' keeps its place because of its leading zero. Slashes
  // are read with the day first, so '3/4/2026' is 3 April.
  const readings = {
    '5.1.2027': '2027-01-05',
    '1.12.2026': '2026-12-01',
    '3/4/2026': '2026-04-03',
    '5. 1. 2027': '2027-01-05',
    '2026-12-31': '2026-12-31',
    // No day at all: the one that was there.
    '31.6.2027': '2026-12-31',
    '3.1.27': '2027-01-03',
    '1.2.85': '1985-02-01',
    '2.12.26': '2026-12-02',
    // For the browser, a day of the year 26.
    '041226': '2026-12-04',
    // The year that was there.
    '3.12': '2026-12-03',
    // The browser would wait for a second digit of the month.
    '5.1': '2026-01-05',
  };
  for (const [written, value] of Object.entries(readings)) {
    await lastDay.click({ position: { x: 12, y: 16 } });
    await page.keyboard.type(written);
    await page.keyboard.press('Tab');
    // A single Tab has to leave the whole field, not just move on to its next part.
    expect(await lastDay.and(page.locator(':focus-within')).count()).toBe(0);
    expect(await lastDay.inputValue()).toBe(value);
  }
  await lastDay.focus();
  // Backspace takes away one character of what was written, not a whole part: '1.1' becomes '1.',
  // and with '12.2027' it is 1 December 2027.
  await page.keyboard.type('1.1');
  await page.keyboard.press('Backspace');
  await page.keyboard.type('12.2027');
  expect(await lastDay.inputValue()).toBe('2027-12-01');
  await lastDay.blur();
  await lastDay.focus();
  await page.keyboard.type('5.4');
  // A look into another window: the field remains the page's active one.
  await page.keyboard.press('Alt');
  // The entry isn't finished by this event, as the field is still the active element: '5.4' and
  // '.28' together make 5 April 2028.
  await lastDay.dispatchEvent('focusout');
  await page.keyboard.type('.28');
  await page.keyboard.press('Tab');
  expect(await lastDay.inputValue()).toBe('2028-04-05');
  await lastDay.focus();
  // Left unfinished on purpose. The value set afterwards has to win, and Tab must not bring the
  // typed day back.
  await page.keyboard.type('5.12');
  await lastDay.click({ position: { x: 5, y: 5 } });
  // As the calendar does.
  await lastDay.fill('2027-03-04');
  await page.keyboard.press('Tab');
  expect(await lastDay.inputValue()).toBe('2027-03-04');
  // A period's end, which begins with the day that the click completes.
  await lastDay.evaluate((start: HTMLInputElement) => {
    const end = Object.assign(document.createElement('input'), { type: 'date', title: 'End' });
    // The second field's earliest day follows the first one, so it changes during the very click
    // that moves the focus there. What is typed next must still arrive whole.
    start.addEventListener('input', () => Object.assign(end, { min: start.value }));
    document.body.prepend(end);
  });
  const end = page.getByTitle('End', { exact: true });
  await lastDay.focus();
  await page.keyboard.type('6.5.27');
  await end.click({ position: { x: 8, y: 8 } });
  await page.keyboard.type('7.9.27');
  await page.keyboard.press('Tab');
  expect([await lastDay.inputValue(), await end.inputValue()]).toEqual([
    '2027-05-06',
    '2027-09-07',
  ]);
  const time = page.locator('[type=time]').first();
  await time.focus();
  const times = { '1:30': '01:30', '24:00': '00:00', '5:30 pm': '17:30', '12:30 am': '00:30' };
  for (const [written, value] of Object.entries(times)) {
    await time.focus();
    await page.keyboard.type(written);
    // Read before the field is left, so the value has to be right as soon as the text is complete.
    expect(await time.inputValue()).toBe(value);
    await time.blur();
  }
});

it('uses the colours of its flavour', async () => {
  await page.goto(`${address}index.html`);
  expect(await page.locator(`html.dark.${BRAND_CONFIG.flavorId}`).count()).toBe(1);
});
