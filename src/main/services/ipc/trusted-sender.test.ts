import { expect, it } from 'vitest';
import { appPageAddress } from '../../platform/page-address';
import { createStandInDesktop } from '../../platform/testing/stand-in-desktop';
import { isTrustedSender } from './trusted-sender';

const { windows, requests } = createStandInDesktop();
// The guard receives the sender and returns a boolean, so it can be the handler itself.
requests.handle('trusted', isTrustedSender);

const own = appPageAddress('window', 'tab=clients');

it.each([
  ['its page', { frameUrl: own }, true],
  ['a frame inside it', { frameUrl: own, mainFrame: false }, false],
  ['the sign-in page', { frameUrl: appPageAddress('sign-in') }, false],
  ['a page below its address', { frameUrl: `${appPageAddress('window')}/other` }, false],
  ['a page elsewhere', { frameUrl: `https://example.org/#${own}` }, false],
  ['a window that is gone', { frameUrl: own, window: null }, false],
])('trusts %s: %s', async (_case, sender, trusted) => {
  windows.add();
  expect(await requests.invokeFrom(sender, 'trusted')).toBe(trusted);
});
