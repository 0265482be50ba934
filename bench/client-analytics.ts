/**
 * In a real window: the analytics panel of a client with 90 days of dense rows, and the engagement
 * page of over 500 clients. What their scores cost the main process is a line of `analytics`.
 */

import type { Page } from 'playwright-core';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { addClients } from './analytics/add-clients';
import { type Figure, withinScreen, withinStall } from './measuring/figure';
import { onApplication } from './measuring/on-application';
import { median } from './measuring/times';

const PORTFOLIO = 500;
const ROUNDS = 3;
const PANEL = '[data-client-panel="analytics"]';

/** Runs in the page: opens the panel, waits until its figures are laid out, and closes it again. */
async function openPanel(selector: string) {
  const panel = document.querySelector(selector);
  const toggle = panel?.querySelector('button');
  const start = performance.now();
  toggle?.click();
  async function untilShown(part: string): Promise<number> {
    while (!panel?.querySelector(part)?.getBoundingClientRect().height)
      await new Promise(requestAnimationFrame);
    return performance.now() - start;
  }
  const summary = await untilShown('.figures');
  const whole = await untilShown('.icon-download');
  await new Promise((resolve) => setTimeout(resolve, 500));
  toggle?.click();
  await new Promise((resolve) => setTimeout(resolve, 500));
  return { summary, whole };
}

/** Runs in the page: the longest that its thread is blocked between a click and the last score. */
async function stallWhileScoring(link: HTMLElement, clients: number): Promise<number> {
  const shown = () => document.querySelectorAll('[role="tabpanel"] .figures');
  const isComplete = () => [...shown()].some(({ textContent }) => Number(textContent) >= clients);
  let longest = 0;
  let last = performance.now();
  link.click();
  for (let isLast = false; !isLast; last = performance.now()) {
    isLast = isComplete();
    await new Promise((resolve) => setTimeout(resolve));
    longest = Math.max(longest, performance.now() - last);
  }
  return longest;
}

async function panelFigures(page: Page): Promise<Figure[]> {
  await page.locator('[data-coach-tour="nav-clients"]').click({ timeout: 120_000 });
  await page
    .getByPlaceholder(/^(Search|Suchen)$/)
    .first()
    .fill('Seidel');
  await page.getByText('Felix Seidel').first().click();
  const first: number[] = [];
  const later: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    await page.getByRole('tab', { name: /^(History|Verlauf|Historie)$/ }).click();
    await page.locator(PANEL).scrollIntoViewIfNeeded();
    await page.waitForTimeout(2000);
    first.push((await page.evaluate(openPanel, PANEL)).summary);
    later.push((await page.evaluate(openPanel, PANEL)).whole);
    await page.reload();
  }
  const screen = (name: string, times: readonly number[]) => withinScreen(name, median(times));
  return [
    screen('the analytics panel, with loading its code', first),
    screen('  again, to its last section', later),
  ];
}

async function engagementFigure(page: Page): Promise<Figure> {
  const stalls: number[] = [];
  const link = (name: RegExp) => page.getByRole('navigation').getByRole('button', { name });
  await page.locator('[data-coach-tour="nav-analytics"]').click();
  for (let round = 0; round < ROUNDS; round += 1) {
    // A restart behind another tab leaves the window without scores.
    await link(/^(Revenue|Umsatz)$/).click();
    await page.waitForTimeout(500);
    await page.reload();
    await link(/^Engagement$/).waitFor();
    await page.waitForTimeout(1500);
    stalls.push(await link(/^Engagement$/).evaluate(stallWhileScoring, PORTFOLIO));
  }
  return withinStall(
    "the engagement page of 500 clients: the window's longest stall",
    median(stalls),
  );
}

export const run = () =>
  onApplication('company', async (app) => {
    addClients(app.server, PORTFOLIO);
    const page = await signInAs(app, 'owner');
    await page.setViewportSize(WINDOW_SIZE);
    await page.locator('main [data-mark="bar"]').first().waitFor({ timeout: 120_000 });
    return [...(await panelFigures(page)), await engagementFigure(page)];
  });
