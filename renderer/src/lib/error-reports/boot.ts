/** The page's first module, so that a failure while the others load is reported, too. */
import type { UnknownRecord } from '@shared/core/guards';
import { errorReportSettings } from '@shared/error-reports/identity';
import { captureException, startErrorReporting } from './reporting';

async function start(): Promise<void> {
  const packaged = window.__APP_PACKAGED__ === true;
  const settings = errorReportSettings(packaged);
  const started = await startErrorReporting(settings);
  const { dsn, enabled, environment, release } = settings;
  const state = { collector: dsn !== '', enabled, packaged, environment, release, started };
  console.warn('[ErrorReports]', JSON.stringify(state));
}

function report(error: Error, extra: UnknownRecord): void {
  const id = captureException(error, { extra });
  console.error('[RendererError]', error, `report: ${id ?? 'none'}`);
}

start().catch((error) => console.error('[ErrorReports] The client could not start:', error));

window.addEventListener('error', ({ error, message, filename: source, lineno, colno }) => {
  // The browser's notice that it put an observer off to the next frame; nothing has failed.
  if (!error && message.startsWith('ResizeObserver loop')) return;
  report(error ?? new Error(message), { source, lineno, colno, handler: 'window.onerror' });
});

window.addEventListener('unhandledrejection', ({ reason }) => {
  const error = reason instanceof Error ? reason : new Error(String(reason));
  report(error, { handler: 'window.onunhandledrejection' });
});
