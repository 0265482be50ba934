/*
 * Keeps a single sign-in window, which is created on request and reused while it exists. Creation
 * connects the window to the error delivery, the navigation guard and the edit menu, and brings it
 * forward once it has something to show.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { logger } from '../logger';
import { desktop } from '../platform/current';
import { finishPerformanceStartup } from '../services/performance/telemetry';
import { bringForward } from './bring-forward';
import { attachContextMenu } from './edit-context-menu';
import { guardAppPage } from './external-links';
import { loginErrorDelivery } from './login-error-delivery';
import { SingleWindow } from './single-window';
import { appWindowDefaults } from './window-defaults';

async function create() {
  logger.info('[Startup] Creating Login Window');
  const window = await desktop().windows.create({
    ...appWindowDefaults(),
    title: `${BRAND_CONFIG.appName} - Login`,
    size: { width: 500, height: 650 },
    resizable: false,
  });
  // Read in advance, so that the 'closed' handler doesn't need the page of a window that is gone.
  const pageId = window.page.id;
  // Has to precede the page's report that it is ready, which is ignored for a window that isn't
  // attached.
  loginErrorDelivery.attach(pageId);
  guardAppPage(window.page);
  attachContextMenu(window);
  window.on('ready-to-show', () => {
    finishPerformanceStartup();
    void bringForward(window);
  });
  // Passing the id lets the delivery ignore this if another window has been attached meanwhile.
  window.on('closed', () => loginErrorDelivery.detach(pageId));
  return window;
}

const loginWindow = new SingleWindow({ kind: 'app', page: 'sign-in' }, create);

export const loginWindowRef = () => loginWindow.ref;

/** Brings the sign-in window forward, or opens it. */
export const showLoginWindow = () => loginWindow.show();
