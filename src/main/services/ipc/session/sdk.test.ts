import { installDesktop } from '@main/platform/current';
import { appPageAddress } from '@main/platform/page-address';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { captureLog } from '@main/testing/captured-log';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { QuorvandelSDK } from '../../sdk/quorvandel-sdk';
import { SdkIpcHandler } from './sdk.handler';

const desktop = createStandInDesktop();
const log = captureLog();
/**
 * Builds a new Response for each call, because a response body can be read only once.
 */
const server = vi.fn(async () => Response.json({ data: [] }));
/**
 * Without a return value the spy calls the real getSDK, until a test below replaces its answer.
 */
const client = vi.spyOn(mainSdkService, 'getSDK');

beforeAll(() => {
  installDesktop(desktop);
  vi.stubGlobal('fetch', server);
  mainSdkService.setAuthToken('token');
  mainSdkService.setUserRoles(['trainer']);
  mainSdkService.setUserId('trainer');
  desktop.windows.add();
  new SdkIpcHandler().registerHandlers();
});

afterAll(() => {
  mainSdkService.clear();
  vi.unstubAllGlobals();
  log.release();
});

// The first three addresses are refused and get the null of the failure handler; only the page in
// the main window's folder gets the token.
it.each([
  ['http://localhost:5174/index.html', null],
  ['quorvandel://app/chat/index.html', null],
  [appPageAddress('sign-in'), null],
  [appPageAddress('window', '/chat/'), 'token'],
])('returns the token to a page at %j: %s', async (frameUrl, token) => {
  expect(await desktop.requests.invokeFrom({ frameUrl }, 'sdk:getToken')).toBe(token);
});

it('refuses without a server client', async () => {
  client.mockReturnValue(null);
  expect(await desktop.requests.invoke('sdk:getAccessibleTables')).toEqual({
    success: false,
    error: 'SDK not initialized',
  });
});

it('pulls only what the roles may read', async () => {
  const sdk = new QuorvandelSDK({
    apiBaseUrl: 'http://server/api/v1',
    getAuthToken: () => 'token',
    getUserRoles: () => ['trainer'],
  });
  client.mockReturnValue(sdk);
  const answer = await desktop.requests.invoke('sdk:getAccessibleTables');
  expect(answer).toEqual({ success: true, tables: sdk.getAccessibleTables(['trainer']) });
  expect(await desktop.requests.invoke('sdk:sync', 'secret_table')).toEqual({
    success: false,
    error: "Access denied: table 'secret_table' is not accessible for current roles",
  });
  // Has to stand before the permitted sync, which does call fetch. It shows that the refusal came
  // from the local role check alone.
  expect(server).not.toHaveBeenCalled();
  expect(await desktop.requests.invoke('sdk:sync', 'client_notes')).toMatchObject({
    success: true,
    data: { data: [] },
  });
});
