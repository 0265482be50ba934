/** The least that a start can be: the desktop, and one painted window with nothing in it. */
import { createChromiumDesktop } from '@main/platform/chromium/chromium-desktop';
import { QUESTION_ADDRESS } from '@main/platform/chromium/pages/question-page';
import { offerCommands } from '../measuring/own-process';

const desktop = await createChromiumDesktop({ embedded: true, args: [] });
desktop.app.userData = String(process.argv[2]);
await desktop.app.ready();
const size = { width: 1440, height: 900 };
const window = await desktop.windows.create({ title: 'Bench', size, bridge: true });
const painted = new Promise<void>((resolve) => {
  window.on('ready-to-show', () => resolve());
});
await window.load({ kind: 'remote', url: QUESTION_ADDRESS });
await painted;

offerCommands({}, () => desktop.app.quit());
