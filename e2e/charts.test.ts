/*
 * Checks the gallery's charts by what the browser makes of them: computed colours, measured boxes
 * and visible text. The page comes from the opening helper and is kept in one variable that the
 * locators read. A chart is found by its specimen's heading and the parts in it by their
 * data-mark. Drags, new window sizes and a change of theme are applied to the page, and the same
 * measurements are taken again.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { openGallery } from './support/gallery';

/**
 * Filled in by the callback below, so it may be read inside tests but not while the file loads.
 */
let page: Page;
openGallery((opened) => {
  page = opened;
});

/**
 * Steps from the heading up to its parent, which holds the chart. The exact name keeps variants of
 * a chart apart.
 */
const specimen = (name: string) => page.getByRole('heading', { name, exact: true }).locator('..');
const mark = (within: Locator, name: string) => within.locator(`[data-mark="${name}"]`);
/**
 * The computed style gives the colour as rgb, whatever variable or class it came from.
 */
const fillOf = (element: Locator) =>
  element.first().evaluate((each) => getComputedStyle(each).fill);

const ACCENT = 'rgb(255, 88, 96)';
const PAST = 'rgb(177, 177, 177)';

it('follows a drag across a month of steps with bar and figure, and returns afterwards', async () => {
  const steps = specimen('DayBarChart, filled');
  const bars = mark(steps, 'bar-past');
  const figure = () => steps.getByRole('status').innerText();
  const today = await figure();

  await bars.nth(3).hover();
  await page.mouse.down();
  await expect.poll(() => fillOf(bars.nth(3))).toBe(ACCENT);
  // Above the flat bar of the day without steps.
  const { x = 0, y = 0 } = (await bars.nth(27).boundingBox()) ?? {};
  // Moves 60 pixels above the bar: the horizontal place alone must choose the day, as a bar for 0
  // steps offers nothing to hit.
  await page.mouse.move(x + 5, y - 60, { steps: 12 });
  await expect.poll(figure).toBe('0');
  expect([await fillOf(bars.nth(3)), await fillOf(bars.nth(27))]).toEqual([PAST, ACCENT]);

  await page.mouse.up();
  // Lets go of the chart altogether, since a resting pointer could still select a day.
  await page.mouse.move(x, y + 100);
  await expect.poll(figure).toBe(today);
  expect(await fillOf(bars.nth(27))).toBe(PAST);
});

it('opens the hypnogram of a night that is clicked while it is scrubbed', async () => {
  const sleep = specimen('StackedNightChart and Hypnogram, filled');
  await sleep.getByRole('button', { name: '09.09.2026' }).click();
  await sleep.getByRole('img', { name: 'The night to We' }).waitFor();
  expect(await mark(sleep, 'scrub-line').count()).toBe(1);
});

it('follows the width of the window both ways, while its text keeps its size', async () => {
  const names = ['DayBarChart', 'StackedNightChart and Hypnogram', 'MiniLineChart', 'ScatterPlot'];
  const measure = (name: string) =>
    specimen(`${name}, filled`).evaluate((box) =>
      [...box.querySelectorAll('svg')].map((svg) => ({
        width: svg.getBoundingClientRect().width,
        textHeight: Math.round(svg.querySelector('text')?.getBoundingClientRect().height ?? 0),
      })),
    );
  const all = async () => (await Promise.all(names.map(measure))).flat();
  const wide = await all();
  // Five drawings from four specimens. A missing one would otherwise go unnoticed in the
  // comparisons below.
  expect(wide.length).toBe(5);

  await page.setViewportSize({ width: 900, height: 800 });
  const { width = 0 } = (await specimen('DayBarChart, filled').boundingBox()) ?? {};
  expect(width).toBeLessThan(420);
  // Each drawing takes the width of the narrow box, rounded to whole pixels, while the text
  // heights are carried over unchanged from the wide window.
  await expect.poll(all).toEqual(wide.map((each) => ({ ...each, width: Math.round(width) })));

  await page.setViewportSize({ width: 1440, height: 800 });
  await expect.poll(all).toEqual(wide);
});

it('repaints roles and palette colours when the theme or the flavour changes', async () => {
  const steps = specimen('DayBarChart, filled');
  // Two colours by role, then two from the palette, in the order of the expected lists.
  const fills = () =>
    Promise.all([
      fillOf(mark(steps, 'bar-past')),
      fillOf(mark(steps, 'bar-today')),
      fillOf(mark(specimen('NightMiniChart, filled'), 'stage-deep')),
      mark(specimen('ScatterPlot, with gaps'), 'scatter-dots')
        .locator('path')
        .first()
        .evaluate((dots) => getComputedStyle(dots).stroke),
    ]);
  expect(await fills()).toEqual([PAST, ACCENT, 'rgb(155, 135, 245)', 'rgb(113, 150, 190)']);

  const switchTo = (group: string, option: string) =>
    page.getByLabel(group, { exact: true }).getByText(option).click();
  await switchTo('Theme', 'Light');
  await switchTo('Flavour', 'Tallowbrink');
  expect(await fills()).toEqual([
    'rgb(84, 84, 84)',
    'rgb(76, 141, 255)',
    'rgb(113, 99, 179)',
    'rgb(70, 101, 135)',
  ]);
});

it('shows no zero for lack of data, and writes no NaN anywhere', async () => {
  const empty = page.getByRole('heading', { name: /, empty$/ }).locator('..');
  const texts = await empty.locator('text, span, p').allTextContents();
  expect(texts).toContain('No data');
  // Catches "0", "0 h" and "0:00", but lets a time like "07:30" pass, as a digit follows its zero.
  expect(texts.filter((text) => /^0(?!\d)/.test(text))).toEqual([]);
  // Looks at the markup instead of the text, because a NaN can also hide in a path's coordinates.
  expect(await page.locator('main').innerHTML()).not.toMatch(/NaN/);
});
