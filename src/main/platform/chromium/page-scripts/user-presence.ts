export interface PresenceNotice {
  readonly kind: 'presence';
  readonly idle: boolean;
  readonly locked: boolean;
}

/** The browser's idle detection API, which the compiler's DOM types lack. */
interface IdleDetector extends EventTarget {
  readonly userState: 'active' | 'idle' | null;
  readonly screenState: 'locked' | 'unlocked' | null;
  start(options: { threshold: number }): Promise<void>;
}

declare global {
  var IdleDetector: (new () => IdleDetector) | undefined;
}

/**
 * Reports whether the computer is in use, and whether its screen is locked. Runs beside a page;
 * sent there as text, so it uses nothing from outside itself.
 */
export function observeUser(notify: string, threshold: number): void {
  if (!globalThis.IdleDetector) return;
  const detector = new globalThis.IdleDetector();
  detector.addEventListener('change', () => {
    const notice: PresenceNotice = {
      kind: 'presence',
      idle: detector.userState === 'idle',
      locked: detector.screenState === 'locked',
    };
    Reflect.get(globalThis, notify)(JSON.stringify(notice));
  });
  // Without the permission, the user counts as present.
  detector.start({ threshold }).catch(() => undefined);
}
