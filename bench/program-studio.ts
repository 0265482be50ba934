/** Editing a program of 52 different weeks, each with 5 sessions of 8 entries, in a real window. */
import { randomUUID } from 'node:crypto';
import type { StudioEntry, StudioSource } from '@shared/programs/studio-source';
import { TestClient } from '../demo/testing/client';
import { WINDOW_SIZE } from '../e2e/support/running-application';
import { signInAs } from '../e2e/support/sign-in';
import { withinFrame, withinStall } from './measuring/figure';
import { longestTask } from './measuring/longest-task';
import { onApplication } from './measuring/on-application';
import { list } from './measuring/sample-values';
import { median } from './measuring/times';

/**
 * An odd count, so the median is one measured round, the eighth of the sorted 15, and a single
 * slow round can't move it far.
 */
const ROUNDS = 15;

const entry = (place: string, line: number): StudioEntry => ({
  id: `${place}/${line}`,
  track_id: String(line),
  label: `Lift ${line}`,
  sets: 3,
  targets: {
    reps: { mode: 'fixed', value: 5 },
    weight_kg: { mode: 'reference', reference_key: 'max', value: 0.7, round_to: 2.5 },
  },
});

/**
 * The number goes into the ids alone. Weeks therefore have the same content but are told apart by
 * their sessions and entries, and an edit to the whole program has 52 separate places to reach.
 */
const week = (number: number) => ({
  name: '',
  sessions: list(5, (day) => ({
    id: `${number}/${day}`,
    name: 'Session',
    day,
    entries: list(8, (line) => entry(`${number}/${day}`, line)),
  })),
});

export const run = () =>
  onApplication('small', async (app) => {
    const source: StudioSource = {
      id: randomUUID(),
      name: 'A year',
      schema_version: 1,
      references: [{ key: 'max', label: '1RM', unit: 'kg', example_value: 100 }],
      blocks: [{ id: 'year', name: 'Year', repeat: 1, weeks: list(52, week) }],
      rules: [],
      exceptions: [],
    };
    // A second client sends the program to the server before the window signs in, so it can be
    // opened by its name further down.
    const device = await TestClient.signIn(app.server, app.server.account('owner'));
    await device.send('PUT', `/api/v2/staff/program-templates/${source.id}`, {
      operation_id: randomUUID(),
      expected_revision: 0,
      source,
    });
    const page = await signInAs(app, 'owner');
    await page.setViewportSize(WINDOW_SIZE);
    await page.locator('[data-coach-tour="nav-clients"]').click();
    // The texts and button names below are English, so the language changes before any of them is
    // looked up. The click above goes by an attribute and doesn't depend on it.
    app.tellWindows('language-changed', 'en');
    app.tellWindows('tab:open', {
      id: 'studio',
      type: 'program-studio',
      title: 'Programs',
      params: {},
    });
    await page.getByRole('button', { name: source.name }).click();

    const [keystrokes, edits]: [number[], number[]] = [[], []];
    for (let round = 0; round < ROUNDS; round += 1) {
      await page.locator('article button.flex-1').first().click();
      await page.getByText('Whole program').click();
      // Lets the local save of the former round pass.
      await page.waitForTimeout(1000);
      // Types 4 in the first round and 18 in the last. No round repeats the value of the one
      // before, so each has a change to apply.
      keystrokes.push(
        await page.evaluate(longestTask, [
          '[role="dialog"] input[type="number"]',
          String(round + 4),
        ] as const),
      );
      // The measuring function gets a CSS selector, which can't find a button by its visible name.
      // The id is set anew in each round, because a reopened dialog may hold a new button.
      await page
        .getByRole('button', { name: 'Apply' })
        .evaluate((button) => button.setAttribute('id', 'apply'));
      edits.push(await page.evaluate(longestTask, ['#apply'] as const));
    }
    const renames: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      await page.waitForTimeout(1000);
      // "Day 0" to "Day 14" differ from each other and from the stored name "Session", so each
      // round is a real rename.
      renames.push(await page.evaluate(longestTask, ['article input', `Day ${round}`] as const));
    }
    return [
      withinStall('an edit along a line of 52 weeks with its preview, longest task', median(edits)),
      withinFrame('a keystroke in that entry', median(keystrokes)),
      withinFrame("a keystroke in a session's name", median(renames)),
    ];
  });
