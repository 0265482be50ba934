/**
 * Everything that the application needs from the desktop it runs on. The application knows only
 * this interface; `chromium/` implements it with windows of the machine's own browser, `testing/`
 * with a fake whose every result a test can set.
 */

import type { Release } from '@shared/core/release';
import type { Language } from '@shared/text/language';

export interface Rectangle {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

// --- windows ---------------------------------------------------------------

/** What a window shows: a packaged page of the application, or an address of the server. */
export type WindowPage =
  | { readonly kind: 'app'; readonly page: 'window' | 'sign-in'; readonly fragment?: string }
  | { readonly kind: 'remote'; readonly url: string };

export interface WindowOptions {
  /** Shown until the page has a title of its own; `setTitle` overrides that. */
  readonly title: string;
  readonly size: Size;
  readonly minSize?: Size;
  /** In the middle of the display when absent. */
  readonly position?:
    | { readonly x: number; readonly y: number }
    | { readonly beside: Rectangle }
    | null;
  readonly resizable?: boolean;
  /** False for pages that are not ours: no bridge, no system access of any kind. */
  readonly bridge: boolean;
  readonly startArguments?: readonly string[];
  /** `shared` is kept over restarts; `isolated` lives in memory and dies with the window. */
  readonly storage?: 'shared' | 'isolated';
}

export interface WindowEvents {
  'ready-to-show': undefined;
  minimize: undefined;
  restore: undefined;
  maximize: undefined;
  unmaximize: undefined;
  move: undefined;
  resize: undefined;
  focus: undefined;
  blur: undefined;
  /** Bounds can still be read. */
  close: undefined;
  closed: undefined;
}

export type CloseOutcome = 'closed' | 'refused';

export interface DesktopWindow {
  readonly id: number;
  readonly page: DesktopPage;
  readonly destroyed: boolean;
  readonly bounds: Rectangle;
  readonly minimized: boolean;
  readonly maximized: boolean;
  readonly fullscreen: boolean;
  readonly focused: boolean;
  load(page: WindowPage): Promise<void>;
  show(): Promise<void>;
  focus(): Promise<void>;
  minimize(): Promise<void>;
  maximize(): Promise<void>;
  restore(): Promise<void>;
  setFullscreen(on: boolean): Promise<void>;
  setSize(size: Size): Promise<void>;
  setResizable(on: boolean): Promise<void>;
  setTitle(title: string): Promise<void>;
  /** Asks the page first; it may refuse to unload. Never raises a native prompt. */
  close(): Promise<CloseOutcome>;
  /** Closes without asking the page. */
  destroy(): void;
  on<E extends keyof WindowEvents>(event: E, listener: () => void): Release;
}

export interface NavigationRequest {
  readonly url: string;
  readonly kind: 'navigation' | 'redirect' | 'new-window';
}

export interface PageEvents {
  /** Another document takes the place of what the page showed: a first load, or a reload. */
  replaced: undefined;
  loaded: { readonly status: number };
  'load-failed': {
    readonly code: number;
    readonly description: string;
    readonly mainFrame: boolean;
  };
  destroyed: undefined;
  'process-gone': { readonly reason: string; readonly exitCode: number };
  unresponsive: undefined;
  responsive: undefined;
  console: {
    readonly level: 'debug' | 'info' | 'warning' | 'error';
    readonly text: string;
    readonly source: string;
    readonly line: number;
  };
  'context-menu': ContextMenuRequest;
}

export interface ContextMenuRequest {
  readonly x: number;
  readonly y: number;
  readonly selectedText: string;
  readonly can: Readonly<Record<'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'selectAll', boolean>>;
}

export type EditAction = keyof ContextMenuRequest['can'];

export interface MenuItem {
  readonly label: string;
  readonly enabled: boolean;
}

export interface DesktopPage {
  /** Stays the same across reloads. */
  readonly id: number;
  readonly destroyed: boolean;
  /** No script runs in it until it is loaded again. */
  readonly crashed: boolean;
  readonly url: string;
  /** Sends one event with at most one payload; a destroyed page is skipped silently. */
  send(event: string, payload?: unknown): void;
  reload(): Promise<void>;
  /** Runs a script in the page and returns its value. */
  evaluate(script: string): Promise<unknown>;
  editAction(action: EditAction): Promise<void>;
  /** Returns the index of the chosen entry, separators counted, or null. */
  popupMenu(
    entries: readonly (MenuItem | 'separator')[],
    at: { readonly x: number; readonly y: number },
  ): Promise<number | null>;
  callStack(): Promise<string | null>;
  /** True allows the navigation. Without a guard every navigation is refused. */
  guardNavigation(guard: (request: NavigationRequest) => boolean): Release;
  on<E extends keyof PageEvents>(event: E, listener: (payload: PageEvents[E]) => void): Release;
}

export interface Display {
  readonly workArea: Rectangle;
}

export interface DesktopWindows {
  create(options: WindowOptions): Promise<DesktopWindow>;
  /** In order of creation, live ones only. */
  all(): readonly DesktopWindow[];
  focused(): DesktopWindow | null;
  onFocusChange(listener: (window: DesktopWindow | null) => void): Release;
}

// --- requests of the pages -------------------------------------------------

/** The sender. A window can be gone by the time its request is handled. */
export interface RequestSender {
  readonly window: DesktopWindow | null;
  readonly page: DesktopPage;
  readonly mainFrame: boolean;
  readonly frameUrl: string;
}

export type RequestHandler = (sender: RequestSender, ...args: unknown[]) => unknown;
export type MessageListener = (sender: RequestSender, ...args: unknown[]) => void;

export interface PageRequests {
  /** When a page last requested anything, on the clock of `performance`. */
  readonly lastAskedAt: number;
  /** Whether a page still waits for a reply. */
  readonly areWaiting: boolean;
  /** Hears of every request before its handler runs, and again when it is replied to. */
  onAskedOrReplied(listener: () => void): Release;
  /** One handler per channel: a second registration without `removeHandler` throws. */
  handle(channel: string, handler: RequestHandler): void;
  removeHandler(channel: string): void;
  /** One-way messages; nothing goes back. */
  onMessage(channel: string, listener: MessageListener): Release;
}

export interface PageStorage {
  /** Removes all that pages stored, for every window at once. */
  clear(): Promise<void>;
}

export interface SchemeResponse {
  readonly status: number;
  readonly headers: Readonly<Record<string, string>>;
  readonly body: NodeJS.ReadableStream | Uint8Array | null;
}

/** Serves one address scheme of the pages (`media-cache:`). */
export type SchemeHandler = (request: {
  readonly url: string;
  readonly headers: Readonly<Record<string, string>>;
}) => Promise<SchemeResponse>;

// --- dialogs, menus, notifications ----------------------------------------

export interface MessageBox {
  /** That of its texts, in which they are read aloud. */
  readonly language: Language;
  readonly type: 'info' | 'warning' | 'error';
  readonly title: string;
  readonly message: string;
  readonly detail?: string;
  readonly buttons: readonly string[];
  readonly defaultIndex: number;
  /** Also the result when the box is closed. */
  readonly cancelIndex: number;
  readonly parent?: DesktopWindow;
  /** Closes the box once there is nothing left to ask. */
  readonly settled?: AbortSignal;
}

export interface FileFilter {
  readonly name: string;
  readonly extensions: readonly string[];
}

export interface Dialogs {
  /** Returns the index of the pressed button. */
  message(box: MessageBox): Promise<number>;
  open(options: {
    readonly parent?: DesktopWindow;
    readonly multiple?: boolean;
    readonly filters?: readonly FileFilter[];
  }): Promise<readonly string[] | null>;
  save(options: {
    readonly parent?: DesktopWindow;
    readonly title?: string;
    readonly proposed?: string;
    readonly filters?: readonly FileFilter[];
  }): Promise<string | null>;
  /**
   * Shows a message in a window of the system, for when there can be none of ours. Resolves when it
   * is closed, or at once where the system has no such window.
   */
  alert(message: string, detail: string): Promise<void>;
}

export interface NotificationOptions {
  readonly title: string;
  readonly body: string;
  readonly silent?: boolean;
  readonly onClick?: () => void;
}

/** Rows from the top, four bytes a pixel: blue, green, red and alpha, premultiplied. */
export interface Bitmap extends Size {
  readonly pixels: Uint8Array;
}

export interface Notifications {
  readonly supported: boolean;
  show(notification: NotificationOptions): void;
  /** 0 removes the badge. `overlay` is for a taskbar that can't draw the count itself. */
  setBadge(count: number, description?: string, overlay?: Bitmap): void;
}

// --- power, network, keys, outside ----------------------------------------

export type PowerEvent = 'suspend' | 'resume' | 'lock' | 'unlock' | 'shutdown';

export interface Power {
  on(event: PowerEvent, listener: () => void): Release;
  /** Seconds since the user's last input. */
  idleSeconds(): number;
}

export interface Outside {
  /** `http:`, `https:` and `mailto:` addresses and plain `tel:` numbers; anything else is refused. */
  openAddress(url: string): Promise<void>;
  openFolder(path: string): Promise<void>;
  /** Returns an error text, or null when the file was opened. */
  openFile(path: string): Promise<string | null>;
  openPrivacySettings(device: 'microphone' | 'camera'): Promise<string | null>;
}

// --- the application itself ------------------------------------------------

export interface AppPaths {
  /** Per-user folder of all applications. */
  readonly appData: string;
  readonly downloads: string;
  readonly temporary: string;
  /** Root of the packaged files: `out/renderer`, `out/login`, `out/main` are below it. */
  readonly root: string;
}

/**
 * Whether this instance has the data folder. If another one has it, that one has received our
 * arguments, be it of this version or an `older` one, or is frozen.
 */
export type InstanceHold = 'held' | 'received' | 'older' | 'frozen';

export interface DesktopApp {
  readonly name: string;
  readonly version: string;
  readonly packaged: boolean;
  readonly platform: NodeJS.Platform;
  readonly paths: AppPaths;
  /** The folder of this flavour; set once, before anything touches files. */
  userData: string;
  /** For a file of the application that another program will remember: still valid after updates. */
  lastingPath(path: string): string;
  holdSingleInstance(): Promise<InstanceHold>;
  onSecondLaunch(listener: (args: readonly string[]) => void): Release;
  onOpenAddress(listener: (url: string) => void): Release;
  /** Resolves once windows can be opened. Rejects with the code `NO_BROWSER` if none ever can. */
  ready(): Promise<void>;
  /**
   * A listener may delay the quit until its work is done, but for no more than some seconds. A
   * failing one lets it pass.
   */
  onQuitRequest(listener: () => Promise<void> | undefined): Release;
  /** Handlers that run synchronously. */
  onQuit(listener: () => void): Release;
  quit(): Promise<void>;
  /** From the first step of a quit on, unless a page has refused it. */
  readonly quitting: boolean;
}

// --- updates ---------------------------------------------------------------

export interface UpdateCheck {
  readonly version?: string;
  readonly isUpdateAvailable?: boolean;
}

export interface UpdaterEvents {
  progress: { readonly percent?: number };
  downloaded: { readonly version?: string };
  /** A check or a download failed, or the package was refused. */
  error: unknown;
}

export interface Updater {
  /** The installation's own, for whoever has to update it by hand. */
  readonly folder: string;
  /** A newer version is then downloaded in the background, and installed on quit. */
  checkForUpdates(feedUrl: string): Promise<UpdateCheck>;
  /** Quits, and starts the downloaded version. */
  quitAndInstall(): Promise<void>;
  on<E extends keyof UpdaterEvents>(
    event: E,
    listener: (payload: UpdaterEvents[E]) => void,
  ): Release;
}

// --- processes and memory ---------------------------------------------------

export const PROCESS_ROLES = ['main', 'renderer', 'gpu', 'utility', 'other'] as const;
export type ProcessRole = (typeof PROCESS_ROLES)[number];

export interface ProcessMetric {
  readonly role: ProcessRole;
  readonly pid: number;
  /**
   * Distinguishes a process from an earlier one with the same id; 0 where the system doesn't report
   * it.
   */
  readonly createdAt: number;
  /** Since the process began. */
  readonly cpuSeconds: number;
  readonly workingSetKib?: number;
  readonly privateKib?: number;
}

export interface SystemMemory {
  readonly freeRamBytes: number;
  readonly availableRamBytes?: number;
  readonly fileBackedBytes?: number;
  readonly swapTotalBytes?: number;
  readonly swapFreeBytes?: number;
}

export interface Resources {
  /** Every process of the application. */
  processes(): Promise<readonly ProcessMetric[]>;
  memory(): Promise<SystemMemory>;
}

// --- secrets ---------------------------------------------------------------

/** The operating system's credential store, as it is: a refusal throws. */
export interface CredentialBackend {
  read(service: string, account: string): Promise<string | null>;
  write(service: string, account: string, secret: string): Promise<void>;
  /** Returns whether there was something to delete. */
  delete(service: string, account: string): Promise<boolean>;
}

/** Encryption bound to the user account of the operating system. */
export interface UserEncryption {
  /** `plain` is a backend that only obfuscates and never counts as protection. */
  backend(): 'system' | 'plain' | 'none';
  encrypt(text: string): Uint8Array;
  decrypt(bytes: Uint8Array): string;
}

export interface Desktop {
  readonly app: DesktopApp;
  readonly windows: DesktopWindows;
  readonly requests: PageRequests;
  readonly pageStorage: PageStorage;
  readonly dialogs: Dialogs;
  readonly notifications: Notifications;
  readonly power: Power;
  readonly outside: Outside;
  readonly resources: Resources;
  /** Null when the binding could not be loaded at all. */
  readonly credentials: CredentialBackend | null;
  readonly userEncryption: UserEncryption;
  /** Null unless the application runs from an installation. */
  readonly updater: Updater | null;
  /** All windows have gone at once, without anybody closing them. The application quits then. */
  onWindowsLost(listener: () => void): Release;
  registerScheme(scheme: string, handler: SchemeHandler): Release;
  registerAccelerator(keys: string, action: () => void): Release;
  /** False when no link is up that could lead to this address. */
  networkOnline(address: string): boolean;
  /** The machine has joined another network or a VPN: connections from before may be dead. */
  onNetworkChange(changed: () => void): Release;
}
