/*
 * Covers media playback and the workout template library in one trainer session. The media tests
 * upload clips through the API, bypassing the page, and then read the state of the video and image
 * elements. The library tests build on each other: the template and folders made by the earlier
 * ones are what the later ones hover, enter and look up offline. A colleague's changes are made
 * through the API under the owner's account, so they reach the page only by way of the server.
 */
import type { Locator } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { TestClient } from '../demo/testing/client';
import { button, dragIntoFolder } from './support/controls';
import { withScreens } from './support/with-screens';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer', {}, withScreens('renderer/src/test/library-screens.tsx'));

describe('cached media', () => {
  // Finds the media id of an upload by its file name. A name without a row gives the text
  // "undefined" rather than an error.
  const clip = (name: string) =>
    String(
      trainer.server.database.find('file_uploads', (row) => row.filename === name)[0]?.media_id,
    );

  /** Sound without a picture looks to the page like a clip whose codec the player lacks. */
  function uploadSilence(): Promise<string> {
    const header =
      '52494646 a43e0000 57415645 666d7420 10000000 01000100 401f0000 401f0000 01000800';
    // The spaces only group the digits and must go first, because hex decoding stops at the first
    // character that is no digit. The repeated pair adds 16,000 equal bytes after the header.
    const wav = Buffer.from(
      `${header} 64617461 803e0000`.replaceAll(' ', '') + '80'.repeat(16_000),
      'hex',
    );
    return upload(wav);
  }

  // Signs in with a client of its own and returns the new media id. The bytes are always declared
  // as an MP4 video, whatever they are, so that unplayable content gets as far as the player.
  async function upload(bytes: Buffer<ArrayBuffer>): Promise<string> {
    const { server } = trainer;
    const { token } = await TestClient.signIn(server, server.account('trainer'));
    const body = new FormData();
    body.append('file', new Blob([bytes], { type: 'video/mp4' }), 'clip.mp4');
    const headers = { Authorization: `Bearer ${token}`, 'X-Media-Purpose': 'company' };
    const response = await fetch(`${server.url}/api/v2/media/upload`, {
      method: 'POST',
      headers,
      body,
    });
    return (await response.json()).id;
  }

  it('seeks in a video, waits for one in processing, and explains those it cannot show', async () => {
    // Two clips are already in the database; the other two are uploaded here to fail in different
    // ways, one without a picture and one that is no media at all.
    const params = {
      ready: clip('Kniebeuge Satz 1.webm'),
      processing: clip('Kniebeuge Satz 2.webm'),
      blank: await uploadSilence(),
      broken: await upload(Buffer.from('no video')),
    };
    const page = await trainer.openTab({ type: 'exercise-library', params });
    const box = (name: string) => page.getByRole('region', { name });
    await box('processing').getByText('Video is being processed').waitFor();
    await box('blank').getByText('picture can’t be shown').waitFor();
    await box('broken').getByText('Video could not be loaded').waitFor();

    // Moves the clip to second 5 and returns the position reached with the width of the picture.
    // `evaluate` waits for the video element, so this also works for a box that does not show one
    // yet.
    const seek = (name: string) =>
      box(name)
        .locator('video')
        .evaluate(async (video: HTMLVideoElement) => {
          // Before that, a new position is only noted, and nothing is sought.
          if (video.readyState < video.HAVE_METADATA)
            await new Promise((resolve) => video.addEventListener('loadedmetadata', resolve));
          video.currentTime = 5;
          // Adding the listener after setting the position is in time, as the event cannot fire
          // before this function gives up control.
          await new Promise((resolve) => video.addEventListener('seeked', resolve));
          return [video.currentTime, video.videoWidth];
        });
    expect(await seek('ready')).toEqual([5, 640]);
    const tail = await box('ready')
      .locator('video')
      .evaluate(async ({ src }: HTMLVideoElement) => {
        // A negative range asks for the last 100 bytes. An answer that ignored the range would
        // hold the whole file and have another length.
        const response = await fetch(src, { headers: { Range: 'bytes=-100' } });
        return (await response.arrayBuffer()).byteLength;
      });
    expect(tail).toBe(100);

    await page.getByRole('combobox').fill('el');
    const option = trainer.page.getByRole('option', { name: 'Felix Seidel' });
    // `naturalWidth` is 0 until the picture has loaded, so it is polled.
    await expect
      .poll(() => option.locator('img').evaluate((img: HTMLImageElement) => img.naturalWidth))
      .toBe(192);
    await trainer.pictures('cached-media');
    await option.click();
    expect(await page.getByRole('combobox').inputValue()).toBe('Felix Seidel');
    // This box said at first that its video was being processed; by now it has to play like the
    // other one.
    expect(await seek('processing')).toEqual([5, 640]);
  });

  it("loads a client's body photos upright", async () => {
    // Passed as text because `desktopApi` exists in the page and not in the test.
    const sizes = await trainer.page.evaluate(`(async () => {
      const { data } = await desktopApi.clientMediaListPhotos('${trainer.idOf('Aylin')}');
      return Promise.all(data.map(async ({ media_id }) => {
        const image = new Image();
        image.src = (await desktopApi.clientMediaLoadPhoto(media_id, 'thumbnail')).data;
        await image.decode();
        return [image.width, image.height];
      }));
    })()`);
    // All nine photos must be taller than wide; one lying on its side would come out as 480 by
    // 360.
    expect(sizes).toEqual(Array(9).fill([360, 480]));
  });
});

describe('the template library', () => {
  const FOLDERS = '/api/v2/staff/template-libraries/workout/folders';
  const dialog = () => trainer.page.locator('[data-shared-dialog-surface]');
  const tree = () => trainer.page.getByRole('list', { name: 'Library' });
  const card = (page: Locator) => page.getByRole('article').filter({ hasText: 'Hotel gym' });

  // The menu item is looked up on the whole page, not inside the row that was clicked.
  async function runFromMenu(row: Locator, action: string) {
    await row.click({ button: 'right' });
    await trainer.page.getByRole('menuitem', { name: action }).click();
  }

  // Creates a top-level folder as the owner, from outside the page. It reads the current revision
  // right before sending it back, so the colleague's change is up to date, and whatever the
  // trainer's page has read before is out of date afterwards.
  async function colleagueCreates(name: string) {
    const { server } = trainer;
    const { userId, ...account } = server.account('owner');
    const { token } = await TestClient.signIn(server, account);
    const headers = { Authorization: `Bearer ${token}`, 'X-Library-Actor': userId };
    const { revision } = await (await fetch(server.url + FOLDERS, { headers })).json();
    const ids = { id: crypto.randomUUID(), operation_id: crypto.randomUUID() };
    await fetch(server.url + FOLDERS, {
      method: 'POST',
      headers: { ...headers, 'Content-Type': 'application/json' },
      body: JSON.stringify({ action: 'create_folder', ...ids, revision, parent_id: '', name }),
    });
  }

  it('files, copies and deletes, also after a colleague has changed the tree', async () => {
    const { database, companyId: company_id } = trainer.server;
    database.write('workout_templates', {
      company_id,
      name: 'Hotel gym',
      description: '30 minutes',
    });
    const page = await trainer.openTab({ type: 'workout-template-list' });
    await button(page, 'New folder').click();
    await dialog().getByLabel('Name').fill('Travel');
    // Comes while the trainer's dialog is open, so that the first "Create" is based on an outdated
    // tree.
    await colleagueCreates('From a colleague');
    await button(dialog(), 'Create').click();
    await dialog().getByRole('alert').getByText('The library has changed').waitFor();
    await trainer.pictures('library-conflict');
    // The dialog has stayed open with its name filled in, and a second press is enough to succeed.
    await button(dialog(), 'Create').click();
    await button(tree(), 'From a colleague').waitFor();

    await dragIntoFolder(card(page), button(tree(), 'Travel'));
    // Filing the template in a folder takes its card out of the list on show; it returns once that
    // folder is opened.
    await card(page).waitFor({ state: 'detached' });
    await button(tree(), 'Travel').click();
    await card(page).waitFor();

    await runFromMenu(button(tree(), 'Travel'), 'Copy folder');
    await button(dialog(), 'Copy').click();
    await button(tree(), 'Expand Travel (copy)').click();
    await tree().getByRole('list', { name: 'Travel (copy)' }).getByText('Hotel gym').waitFor();
    await runFromMenu(button(tree(), 'Travel'), 'Delete folder');
    await button(dialog(), 'Delete').click();
    await button(tree(), 'Travel').waitFor({ state: 'detached' });
    await button(card(page), 'Template actions').click();
    await trainer.pictures('library');
    // Closes the menu, since the next test goes on with the same page.
    await trainer.page.keyboard.press('Escape');
  });

  it('describes a template under the pointer, and no longer once it was pressed', async () => {
    const { page } = trainer;
    const row = tree()
      .getByRole('button', { name: /^Hotel gym/ })
      .first();
    const description = page.getByRole('tooltip').getByText('30 minutes');
    await row.hover();
    await description.waitFor();
    await row.click();
    // The pointer leaves the row as well, so the description has to disappear and not come back.
    await page.mouse.move(0, 0);
    await description.waitFor({ state: 'hidden' });
  });

  it("follows a colleague's change unasked", async () => {
    await colleagueCreates('Later');
    // Nothing is clicked or reloaded in between; the folder has to arrive by itself.
    await button(tree(), 'Later').waitFor();
  });

  it('has the focus on a folder that was entered by keyboard', async () => {
    const { page } = trainer;
    await button(page.getByRole('list', { name: 'Folders', exact: true }), 'Later').press('Enter');
    const path = page.getByRole('navigation', { name: 'Folder path' });
    // One selector asks for both: the current entry of the path must also be the one that has the
    // focus.
    await path.locator('[aria-current]:focus', { hasText: 'Later' }).waitFor();
    // Returns to the top folder, from where the next test starts.
    await button(path, 'Library').press('Enter');
  });

  it('shows the templates offline, and says why a folder action fails', async () => {
    const page = await trainer.openTab({ type: 'workout-template-list' });
    // The dialog is opened while the server can be reached, so that only the renaming itself meets
    // the lost connection.
    await runFromMenu(button(tree(), 'Later'), 'Rename folder');
    await trainer.server.goOffline();
    await button(dialog(), 'Rename').click();
    await dialog().getByText('needs a connection').waitFor();

    // A reload discards what the page holds in memory, so the templates shown next have survived
    // outside it.
    await trainer.page.reload();
    await trainer.openTab({ type: 'workout-template-list' });
    await trainer.setLanguage('en');
    await page.getByText('Folders can’t be reached').waitFor();
    // The original and the copy made with the folder are both listed.
    await expect.poll(() => card(page).count()).toBe(2);
    expect(await button(card(page).first(), 'Template actions').isDisabled()).toBe(true);
    await trainer.setLanguage('de');
    await trainer.pictures('library-offline');
  });
});
