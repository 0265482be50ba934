/*
 * Exercises the trainer's view of a client: the timeframe that governs feed, rail and cards, the
 * review of a filmed workout, and the trainer's own metric tiles. The last two make the server
 * fail on one chosen route with `server.faults.always`, look at what the screen keeps meanwhile,
 * and lift the fault with the function it returned. Locators are looked up anew at each use, which
 * is why `workspace` still works after a reload.
 */
import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

const feedOf = (workspace: Locator) => workspace.getByRole('region', { name: 'Activity feed' });
const captionOf = (workspace: Locator) => workspace.locator('[data-timeframe-caption]').innerText();
/**
 * Brings the element to the middle of the view, both for pictures and to make the feed load more.
 */
const toTop = (element: Locator) =>
  element.evaluate((each) => each.scrollIntoView({ block: 'center' }));

it('scopes feed, rail and all seven cards by one timeframe, also after a reload', async () => {
  const workspace = await trainer.openClient('Felix');
  const rows = feedOf(workspace).getByRole('listitem');
  await rows.first().waitFor();
  await workspace.getByRole('region', { name: 'Adherence' }).waitFor();
  await trainer.pictures('cockpit');

  // Waits until the caption is neither empty nor the one from before, so that the old days aren't
  // taken for the new ones. Seven section headers then have to show exactly the same text. The
  // result is handed to the next call as its `before`.
  const expectSameDays = async (before: string) => {
    await expect.poll(() => captionOf(workspace)).not.toBeOneOf([before, '']);
    const days = await captionOf(workspace);
    await expect
      .poll(() =>
        workspace.locator('section > header > span').getByText(days, { exact: true }).count(),
      )
      .toBe(7);
    // Beside a period of another year, the rail names the years, too.
    const [firstDay = days] = days.split(/ – |–|,/);
    // Looks for the part of the caption before the first dash or comma: `3 Mar – 30 Mar` gives `3
    // Mar`, and so does `3 Mar, 2024 – 30 Mar, 2024`.
    await workspace.getByRole('region', { name: 'Adherence' }).getByText(firstDay).waitFor();
    return days;
  };
  const week = await captionOf(workspace);
  await workspace.getByText('4 weeks').click();
  const fourWeeks = await expectSameDays(week);
  await feedOf(workspace)
    .getByRole('heading', { name: /^Week \d+$/ })
    .first()
    .waitFor();
  // Scrolling to the last row has to bring in further ones, so the count is taken first.
  const firstPage = await rows.count();
  await toTop(rows.last());
  await expect.poll(() => rows.count()).toBeGreaterThan(firstPage);

  await workspace.getByRole('button', { name: 'Phase', exact: true }).click();
  await trainer.page.getByRole('menuitem').nth(1).click();
  const phase = await expectSameDays(fourWeeks);
  await trainer.page.reload();
  await expect.poll(() => captionOf(workspace)).toBe(phase);

  await workspace.getByText('4 weeks').click();
  await feedOf(workspace).getByRole('button', { name: 'Training', exact: true }).click();
  // Counts the rows of any other type, which have to be gone once the filter has taken effect.
  await expect
    .poll(() => feedOf(workspace).locator('li:not([data-event-type="workout_session"])').count())
    .toBe(0);
  await toTop(workspace.getByRole('region', { name: 'Workouts' }));
  await trainer.pictures('cockpit-cards');
  await toTop(workspace.getByRole('region', { name: 'Check-ins' }));
  await trainer.setLanguage('de');
  await trainer.pictures('cockpit-cards-german');
  await trainer.setLanguage('en');
});

it('reviews a workout, and keeps a comment made offline until the server is back', async () => {
  const { page, server } = trainer;
  const workspace = await trainer.openClient('Felix');
  const video = workspace.getByRole('button', { name: 'Video', exact: true });
  await feedOf(workspace)
    .getByRole('button', { name: /^Unterkörper.*15\/16 sets/ })
    .click();
  const timeline = workspace.getByRole('region', { name: 'Timeline' });
  await timeline.locator('[data-pulse-lane] polyline').first().waitFor();
  await toTop(timeline);
  await timeline.getByRole('button', { name: 'Set 2', exact: true }).first().hover();
  await timeline
    .getByRole('status')
    .getByText(/× .* bpm/)
    .waitFor();
  await trainer.pictures('session-review');

  await video.click();
  const overlay = page.getByRole('dialog');
  await overlay.getByRole('listitem').getByText('Ist das tief genug?').waitFor();
  await overlay.getByRole('button', { name: 'Place cue' }).click();
  await overlay.locator('[data-annotation-layer]').click();
  // The click lands in the middle of the layer, at 0.5 by 0.5, and this key moves the cue to the
  // right. The check below expects x at 0.52 to within 0.005, so a cue that hadn't moved would
  // fail.
  await page.keyboard.press('Shift+ArrowRight');
  await overlay.getByRole('button', { name: 'Save' }).click();
  const [filmed] = server.database.find('workout_session_sets', (set) =>
    Boolean(set.video_media_id),
  );
  // Asks for the annotations through the application's own bridge. The function runs inside the
  // page, where the test's variables don't exist, so the ids are passed along as arguments. A
  // failed answer counts as an empty list and lets the poll go on.
  const onServer = async () => {
    const ids = [trainer.idOf('Miriam Vogt'), String(filmed?.video_media_id)] as const;
    const response = await page.evaluate(
      (args) => window.desktopApi?.videoAnnotationsList(...args),
      ids,
    );
    return response?.success ? response.data?.annotations : [];
  };
  await expect
    .poll(onServer)
    .toContainEqual(
      expect.objectContaining({ x: expect.closeTo(0.52, 2), y: expect.closeTo(0.5, 2) }),
    );

  const route = 'PUT /api/v2/media/:id/annotations/:annotationId';
  // From here until `recover()`, saving an annotation fails, while the rest of the server can
  // still be reached.
  const recover = server.faults.always(route, { before: 'cut' });
  await overlay.getByRole('button', { name: 'Add comment' }).click();
  // With nothing typed yet, Escape may close the comment box but not the dialog around it, whose
  // button is used again right away.
  await page.keyboard.press('Escape');
  await overlay.getByRole('button', { name: 'Add comment' }).click();
  await page.keyboard.type('firm form');
  // Now there is text to lose, so closing has to ask. After Cancel the text is still in the box,
  // and Enter submits it.
  await overlay.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click();
  await overlay.getByRole('textbox').press('Enter');
  await overlay
    .getByRole('listitem')
    .filter({ hasText: 'firm form' })
    .getByText('Waiting')
    .waitFor();
  await overlay.getByRole('button', { name: 'Try again' }).waitFor();
  await trainer.pictures('set-video');
  recover();
  await overlay.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(onServer).toContainEqual(expect.objectContaining({ text: 'firm form' }));

  await page.keyboard.press('Space');
  // Playback has started once the slider leaves 0. A missing attribute also reads as 0 and keeps
  // the poll waiting.
  await expect
    .poll(async () =>
      Number(await overlay.getByRole('slider', { name: 'timeline' }).getAttribute('aria-valuenow')),
    )
    .toBeGreaterThan(0);
  await page.keyboard.press('Escape');
  await overlay.waitFor({ state: 'detached' });
});

it('keeps edited tiles while the server refuses them, and saves them later', async () => {
  const { page, server } = trainer;
  const route = 'PUT /api/v2/staff/trainer-dashboard/preferences';
  // Here the server does answer, but with a refusal, and the edited tiles have to be kept all the
  // same.
  const recover = server.faults.always(route, { answer: { status: 422 } });
  const workspace = await trainer.openClient('Felix');
  await workspace.getByRole('button', { name: 'Choose my metrics' }).click();
  const editor = page.getByRole('dialog');
  await editor.getByRole('button', { name: 'Remove' }).first().click();
  await editor.getByRole('combobox').click();
  await page.keyboard.type('Resting heart');
  await page.getByRole('option').first().click();
  await trainer.pictures('cockpit-tiles');
  await page.keyboard.press('Escape');

  // The tiles belong to the trainer and not to a client, so the edit made at Felix has to show at
  // Aylin too, marked as unsaved.
  const tiles = (await trainer.openClient('Aylin')).getByRole('region', { name: 'My metrics' });
  const unsaved = tiles.getByRole('img', { name: /Kept on this computer/ });
  await unsaved.waitFor();
  // The `s` flag lets the pattern run across line breaks, as the tiles' text spans several lines.
  expect(await tiles.innerText()).toMatch(/^Body weight.*Resting/is);

  recover();
  // Announces a connection, which has to make the application send the kept tiles again.
  await page.evaluate(() => window.dispatchEvent(new Event('online')));
  await unsaved.waitFor({ state: 'detached' });
  // Removing the first tile and adding one leaves three metrics, with the new one at the end.
  expect(await page.evaluate(() => window.desktopApi?.trainerDashboardGet())).toMatchObject({
    data: {
      metrics: ['health.body_weight', expect.any(String), expect.stringContaining('resting')],
    },
  });
});
