import { BRAND_CONFIG } from '@shared/brand-config';
import { desktop } from '../platform/current';
import type { DesktopWindow } from '../platform/desktop';
import { logger } from '../services/logger';
import { finishPerformanceStartup } from '../services/performance/telemetry';
import { guardAppPage } from './external-links';
import { loginErrorDelivery } from './login-error-delivery';
import { appWindowDefaults } from './window-defaults';

let current: DesktopWindow | null = null;

export const loginWindowRef = (): DesktopWindow | null =>
  current && !current.destroyed ? current : null;

export async function createLoginWindow(): Promise<void> {
  logger.info('[Startup] Creating Login Window');
  const window = await desktop().windows.create({
    ...appWindowDefaults(),
    title: `${BRAND_CONFIG.appName} - Login`,
    size: { width: 500, height: 650 },
    position: 'center',
    resizable: false,
    maximizable: false,
    fullscreenable: false,
  });
  current = window;
  const pageId = window.page.id;
  loginErrorDelivery.attach(pageId);
  guardAppPage(window.page);
  window.on('ready-to-show', async () => {
    finishPerformanceStartup();
    await window.show();
    await window.focus();
  });
  window.on('closed', () => {
    loginErrorDelivery.detach(pageId);
    if (current === window) current = null;
  });
  await window.load({ kind: 'app', page: 'sign-in' });
}

/** Brings the sign-in window forward, or opens it. */
export async function showLoginWindow(): Promise<void> {
  const window = loginWindowRef();
  if (!window) return createLoginWindow();
  await window.show();
  await window.focus();
}

/** The sign-in page says when it can take an error that was held for it. */
export function acceptLoginReady(): void {
  desktop().requests.onMessage('auth:loginReady', ({ page, mainFrame }) => {
    if (!mainFrame) return;
    loginErrorDelivery.ready(page.id, (payload) => page.send('auth:magic-link-error', payload));
  });
}
