/** Loaded only in a build that has a collector. */
import {
  BrowserClient,
  dedupeIntegration,
  defaultStackParser,
  linkedErrorsIntegration,
  Scope,
} from '@sentry/browser';
import type { ErrorReportSettings } from '@shared/error-reports/identity';
import { beforeSend } from './hooks';

/** None of the library's own instrumentation: a clicked label or a page address names a client. */
export function startClient(settings: ErrorReportSettings): Scope {
  const client = new BrowserClient({
    ...settings,
    // A page has no network of its own.
    transport: () => ({
      async send([, items]) {
        for (const [{ type }, report] of items)
          if (type === 'event')
            window.desktopApi?.relayErrorReport(JSON.parse(JSON.stringify(report)));
        return {};
      },
      flush: async () => true,
    }),
    stackParser: defaultStackParser,
    integrations: [dedupeIntegration(), linkedErrorsIntegration()],
    beforeSend,
  });
  const scope = new Scope();
  scope.setClient(client);
  client.init();
  return scope;
}
