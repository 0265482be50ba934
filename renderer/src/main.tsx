import './lib/error-reports/boot';
import 'virtual:icon-font.css';
import './styles/index.css';
import { LANGUAGES } from '@shared/text/language';
import { createRoot } from 'react-dom/client';
import { App } from './app/app';
import { startBoot } from './app/boot';
import { preloadLazyComponents } from './components/lazy';
import { loadTexts } from './i18n';
import { followLanguage } from './i18n/language-sync';
import { refuseStrayPresses } from './lib/input/double-click';
import { passFocusOn } from './lib/input/focus-place';
import { followMovedClicks } from './lib/input/moved-clicks';
import { replaceNumbersOnEntry } from './lib/input/replace-numbers';
import { readTypedDates } from './lib/input/typed-dates';
import { undoInFields } from './lib/input/undo-in-fields';
import { undoInTexts } from './lib/input/undo-in-texts';
import { createQueryClient } from './lib/query/query-client';
import { getWindowMode } from './lib/tabs/window-mode';
import { installDesktopPerformance } from './lib/telemetry';

/** Long enough for the first screen to have had the page to itself. */
const PRELOAD_AFTER_MS = 1500;
/** A start that takes longer says what it waits for. */
const UNSEEN_MS = 200;

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');
installDesktopPerformance();
refuseStrayPresses();
passFocusOn();
followMovedClicks();
replaceNumbersOnEntry();
undoInFields();
undoInTexts();
readTypedDates();
void showApplication(root);

/**
 * Most starts are through before anybody could read a word, so the first thing drawn is what stays.
 * Not awaited above: the first screen's code waits until this script has run.
 */
async function showApplication(root: HTMLElement): Promise<void> {
  // A font that arrives once a page stands has all of it laid out and painted again.
  for (const font of ['Inter Variable', 'icons-filled']) void document.fonts.load(`1em "${font}"`);
  const language = followLanguage();
  const cache = createQueryClient();
  // The first paint waits for this script, so that it already wears the user's theme.
  const boot = startBoot(cache);
  await language;
  await Promise.race([boot.started, new Promise((resolve) => setTimeout(resolve, UNSEEN_MS))]);
  createRoot(root).render(<App cache={cache} boot={boot} />);
  setTimeout(() => {
    for (const language of LANGUAGES) void loadTexts(language);
    if (!getWindowMode().isDetached) void preloadLazyComponents();
  }, PRELOAD_AFTER_MS);
}
