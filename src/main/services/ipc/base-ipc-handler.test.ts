import { installDesktop } from '@main/platform/current';
import { appPageAddress } from '@main/platform/page-address';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { captureLog } from '@main/testing/captured-log';
import { afterAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { z } from 'zod';
import { mainSdkService } from '../sdk/main-sdk-service';
import { BaseIpcHandler } from './base-ipc-handler';
import { invalidRequest, refuse, untrustedSender } from './failure';
import { registerIpcHandlers } from './register-handlers';
import type { RequestTable } from './request-table';

const desktop = createStandInDesktop();
const { requests } = desktop;
const log = captureLog();
const work = vi.fn<(...args: unknown[]) => void | Promise<void>>();

/**
 * Three kinds of entry: one that needs an account and arguments, one that is open, and one that
 * answers with a bare value.
 */
class Handler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    setSize: {
      label: 'Resize',
      args: z.tuple([z.number(), z.number()]),
      run: (size, { account }) => work(...size, account.userId),
    },
    'ai.chat.cancel': { label: 'Cancel', open: true, args: () => [], run: () => work() },
    getAppVersion: { label: 'Version', run: () => '1.0' },
  };
}

const resize = () => requests.invoke('window:setSize', 30, 20);

// The desktop must be installed first, because registering looks up the current one.
installDesktop(desktop);
desktop.windows.add();
new Handler().registerHandlers();

beforeEach(() => {
  work.mockReset();
  // Signs in again, since some tests sign out or switch to 'owner'.
  mainSdkService.setUserId('trainer');
});
afterAll(() => log.release());

it('runs with the parsed arguments and the account, also after registering again', async () => {
  new Handler().registerHandlers();
  // Strict equality also rules out a `data` key that holds undefined.
  expect(await resize()).toStrictEqual({ success: true });
  expect(work.mock.calls).toEqual([[30, 20, 'trainer']]);
});

describe('does no work for', () => {
  // A wrong type, too few and too many. The extra brackets make each list a single parameter of
  // the test.
  it.each([[['30', 20]], [[30]], [[30, 20, 10]]])('the arguments %j', async (args) => {
    expect(await requests.invoke('window:setSize', ...args)).toEqual(invalidRequest);
    expect(work).not.toHaveBeenCalled();
  });

  // The sign-in page may reach only open entries, and a foreign page not even those.
  it.each([
    ['window:setSize', appPageAddress('sign-in')],
    ['ai:chat:cancel', 'https://example.org/'],
  ])('%s from %s', async (channel, frameUrl) => {
    expect(await requests.invokeFrom({ frameUrl }, channel, 30, 20)).toEqual(untrustedSender);
    expect(work).not.toHaveBeenCalled();
  });

  it('a signed-out user, unless the entry is open', async () => {
    mainSdkService.setUserId(null);
    expect(await resize()).toEqual({ success: false, error: 'Resize: Not authenticated' });
    expect(work).not.toHaveBeenCalled();
    const signInPage = { frameUrl: appPageAddress('sign-in') };
    // Succeeds without a user because the entry is open and its `run` never reads `account`.
    expect(await requests.invokeFrom(signInPage, 'ai:chat:cancel')).toEqual({ success: true });
  });

  it('a malformed message', () => {
    new (class extends BaseIpcHandler {
      readonly requests: RequestTable = {
        setChatTabActive: { label: 'Tab', args: z.tuple([z.boolean()]), run: ([on]) => work(on) },
      };
    })().registerHandlers();
    // Nothing is awaited before the assertion: the base class reaches `run` synchronously, so an
    // await placed ahead of it would break this test.
    requests.tell('chat:setTabActive', 'yes');
    requests.tell('chat:setTabActive', true);
    expect(work.mock.calls).toEqual([[true]]);
  });
});

it.each([
  ['result', () => undefined],
  ['error', () => refuse({ success: false, error: 'private' })],
])('withholds the %s when the account changed meanwhile', async (_case, end) => {
  // The request began as 'trainer', so by the time `end` returns or throws, the captured identity
  // no longer matches. The check after `run` then replaces either outcome, even a refusal that
  // would otherwise be returned as it is.
  work.mockImplementation(async () => {
    await Promise.resolve();
    mainSdkService.setUserId('owner');
    end();
  });
  expect(await resize()).toEqual({
    success: false,
    error: 'Resize: Request account context changed',
    code: 'AUTH_CONTEXT_CHANGED',
    status: 409,
  });
});

it('resolves a bare request with its value, and rejects its failure', async () => {
  expect(await requests.invoke('app:getVersion')).toBe('1.0');
  mainSdkService.setUserId(null);
  await expect(requests.invoke('app:getVersion')).rejects.toThrow('Not authenticated');
});

/**
 * A record that contains itself can't be turned into JSON, which forces the last resort, '[object
 * Object]'.
 */
const ring: { self?: unknown } = {};
ring.self = ring;

// Each row holds a name, the thrown value and the fields expected beside `success: false`. Only
// `code`, `status` and `details` are carried over, so `retryAfterMs` is dropped, as are a numeric
// code and a textual status.
it.each([
  ['a text', 'too long', { error: 'Resize: too long' }],
  [
    'a coded failure',
    { message: 'no', code: 'LIMIT', status: 429, details: { left: 0 }, retryAfterMs: 5 },
    { error: 'Resize: no', code: 'LIMIT', status: 429, details: { left: 0 } },
  ],
  ['malformed codes', { message: 'no', code: 7, status: '429' }, { error: 'Resize: no' }],
  ['a record without message', { left: 0 }, { error: 'Resize: {"left":0}' }],
  ['a value without words', ring, { error: 'Resize: [object Object]' }],
  ['nothing', undefined, { error: 'Resize: undefined' }],
])('reports %s that was thrown', async (_case, failure, reported) => {
  work.mockRejectedValue(failure);
  expect(await resize()).toEqual({ success: false, ...reported });
});

it.each([
  [{ 'a.handler.ts': { Handler }, 'b.handler.ts': { Handler } }, 'served by both'],
  [{ 'a.handler.ts': { helper: () => 1 } }, 'exactly one handler class'],
])('refuses to start with handler files that would never be registered', (files, message) => {
  // A fresh desktop keeps whatever is registered before the throw away from the shared one, which
  // is put back afterwards.
  installDesktop(createStandInDesktop());
  expect(() => registerIpcHandlers(files)).toThrow(message);
  installDesktop(desktop);
});

/** Checked by the compiler: each of these entries must be an error. */
void ([
  // @ts-expect-error: the member has parameters, so they must be checked
  { setSize: { label: '', run: () => undefined } },
  // @ts-expect-error: the schema doesn't match the parameters
  { setSize: { label: '', args: z.tuple([z.string(), z.number()]), run: () => undefined } },
  // @ts-expect-error: the result isn't the member's
  { getAppVersion: { label: '', run: () => 1 } },
  // @ts-expect-error: an event can't be served
  { onAuthLogout: { label: '', run: () => undefined } },
] satisfies RequestTable[]);
