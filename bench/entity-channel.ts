/**
 * What the entity channels add to the database: a page of 50 rows, and their own registration.
 * The copy across the bridge is on neither side; `end-to-end` measures it in a real window.
 */
import { deepStrictEqual } from 'node:assert';
import { appPageAddress } from '@main/platform/page-address';
import { registerSdkEntityHandlers } from '@main/services/ipc/entity-handlers';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import { type Figure, figure } from './measuring/figure';
import { latestNotesOf, notesByHand, noteText } from './measuring/notes';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { uuid } from './measuring/sample-values';
import { compare, milliseconds } from './measuring/times';

const NOTES = 5_000;
const CLIENTS = 50;
const ROUNDS = 400;

/**
 * The index alone decides the row. Clients take turns, so 5,000 notes give each of the 50 clients
 * 100, twice what a page holds. Note 53 belongs to client 3 and is written at 00:53, and since
 * notes are a minute apart, no two share a time that could leave their order open.
 */
const note = (_: unknown, n: number) => {
  const written = new Date(Date.UTC(2026, 0, 1) + n * 60_000).toISOString();
  return {
    id: uuid(1, n),
    company_id: uuid(3, 0),
    user_id: uuid(2, n % CLIENTS),
    created_by: uuid(2, 0),
    content: noteText(n),
    created_at: written,
    updated_at: written,
    deleted_at: null,
  };
};

export const run = (): Promise<readonly Figure[]> =>
  onStandInDesktop(async ({ requests, windows }) => {
    const window = windows.add();
    const sender = {
      window,
      page: window.page,
      mainFrame: true,
      frameUrl: appPageAddress('window'),
    };
    // The user and company are set before initialize, and the company is the one that the notes
    // carry.
    mainSdkService.setUserId(uuid(2, 0));
    mainSdkService.setCompanyId(uuid(3, 0));
    await mainSdkService.initialize({ authToken: 'token', userRoles: ['owner'] });
    // The handlers must be registered before the first dispatch below. This happens once, so its
    // time goes into the note of the figure and not into the ratio.
    const registration = await milliseconds(registerSdkEntityHandlers);
    sdkStorage.storeServerRows('client_notes', Array.from({ length: NOTES }, note));

    const byHand = notesByHand(sdkStorage.connection);
    const client = (round: number) => uuid(2, round % CLIENTS);
    const read = (id: string) =>
      requests.dispatch(sender, 'clientNotes:getPageAdvanced', [latestNotesOf(id)]);
    // Both sides must return the same items before their times are worth comparing. Object turns a
    // missing response into an empty object, so that it fails this comparison too.
    deepStrictEqual(Object(await read(client(0))).data?.items, byHand(client(0)).items);
    const times = await compare(
      ROUNDS,
      (round) => read(client(round)),
      (round) => byHand(client(round)),
    );
    // The reader by hand works on the storage's own connection, so the storage is closed only
    // after the last round.
    mainSdkService.clear();
    sdkStorage.close();
    const page = figure('a page of 50 rows through its entity channel', times, { limit: 2.5 });
    return [{ ...page, note: `${page.note}; all registered in ${registration.toFixed(0)} ms` }];
  });
