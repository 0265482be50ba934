import { join } from 'node:path';
import { BRAND_CONFIG } from '@shared/brand/brand-config';

export interface BrowserSwitches {
  /** The browser's own folder; nobody else's profile is ever touched. */
  readonly folder: string;
  /** Opens a local port beside the pipe, so that a test can use the windows as a person does. */
  readonly automation: boolean;
}

/** Browsers refuse port 1 without opening a connection. */
const NOWHERE = 'https://127.0.0.1:1';

const DISABLED_FEATURES = [
  'Translate',
  'MediaRouter',
  'GlobalMediaControls',
  'OptimizationHints',
  'NetworkTimeServiceQuerying',
  'AutofillServerCommunication',
];

/** What the browser needs to know to be the application's window system and nothing else. */
export function browserSwitches({ folder, automation }: BrowserSwitches): readonly string[] {
  return [
    ...profileSwitches(folder),
    // The taskbar files the windows under our menu entry, not under the browser's.
    `--class=${BRAND_CONFIG.flavorId}`,
    ...(automation ? ['--remote-debugging-port=0'] : []),
    // Debugging would make pages see a robot, and a captcha could refuse the person at the window.
    '--disable-blink-features=AutomationControlled',
    // By default it is outside the folder, where no erasure would reach it.
    `--disk-cache-dir=${join(folder, 'Cache')}`,
    // A test records a generated signal, never the microphone or camera of whoever runs it.
    ...(automation ? ['--use-fake-device-for-media-stream'] : []),
    '--no-startup-window',
    '--no-first-run',
    '--no-default-browser-check',
    // Those of the system or a company's policy would read every page, the sign-in included. The
    // second switch takes back exceptions that a distribution's launcher makes.
    '--disable-extensions',
    '--disable-extensions-except=',
    // Nothing leaves the machine but what the application sends.
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-domain-reliability',
    '--disable-sync',
    '--no-pings',
    '--disable-breakpad',
    // These services can't be switched off, only misdirected.
    `--gaia-url=${NOWHERE}`,
    `--gcm-checkin-url=${NOWHERE}`,
    `--component-updater=url-source=${NOWHERE}`,
    // Page storage holds no secrets, so no prompt for the system's key store either.
    '--password-store=basic',
    '--use-mock-keychain',
    // A permission that wasn't granted up front is denied without a prompt.
    '--deny-permission-prompts',
    '--hide-crash-restore-bubble',
    `--disable-features=${DISABLED_FEATURES.join(',')}`,
    // Date fields are written in the language of their element, not of the system.
    '--enable-features=LangAttributeAwareFormControlUI',
    '--autoplay-policy=no-user-gesture-required',
  ];
}

/** A second start with these hands over to the running browser, which opens the window. */
export function windowSwitches(folder: string, label: string, isolated: boolean): string[] {
  return [
    ...profileSwitches(folder),
    ...(isolated ? ['--incognito'] : []),
    `--app=${launchAddress(label)}`,
  ];
}

const emptyPage = `<title>${BRAND_CONFIG.appName}</title><meta name="color-scheme" content="light dark">`;

/**
 * What a window shows until it is navigated to its own page. The browser stores where a window was
 * under its address, and would open the next one there and as large. It never finds again what it
 * stored under an address with a dot; `a=.` is there for that alone.
 */
export const launchAddress = (label: string) =>
  `data:text/html;a=.,${encodeURIComponent(emptyPage)}#opening=${label}`;

/** Those of every start, the ones that hand over included. */
function profileSwitches(folder: string): readonly string[] {
  // Root, as in a container, has no sandbox; nobody else ever runs without it.
  const root = process.platform === 'linux' && process.getuid?.() === 0;
  return [
    `--user-data-dir=${folder}`,
    // A browser ends with whoever holds the other end, even when the application is killed.
    '--remote-debugging-pipe',
    // Without it the first window carries a bar that warns of our other switches.
    '--test-type',
    ...(root ? ['--no-sandbox'] : []),
  ];
}

/** The browser's own prompts have no place in the application. Written before each start. */
export const preferences = {
  // Window titles name clients.
  history: { saving_disabled: true },
  // Spell checking downloads its dictionaries.
  browser: { enable_spellchecking: false },
  spellcheck: { dictionaries: [], dictionary: '' },
  signin: { allowed: false, allowed_on_next_startup: false },
  safebrowsing: { enabled: false },
  credentials_enable_service: false,
  autofill: { profile_enabled: false, credit_card_enabled: false },
  translate: { enabled: false },
  // A file that a page makes is saved where the user says.
  download: { prompt_for_download: true },
  download_bubble: { partial_view_enabled: false },
} as const;
