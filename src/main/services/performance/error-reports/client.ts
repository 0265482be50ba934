/** Loaded only in a build that has a collector. */
import { arch, availableParallelism, release, totalmem } from 'node:os';
import {
  dedupeIntegration,
  defaultStackParser,
  linkedErrorsIntegration,
  makeNodeTransport,
  NodeClient,
  rewriteFramesIntegration,
  Scope,
} from '@sentry/node';
import type { ErrorReportSettings } from '@shared/error-reports/identity';
import type { DesktopApp } from '../../../platform/desktop';
import { beforeSend } from './before-send';
import { reportedFile } from './reported-file';

const SYSTEM_NAMES: Partial<Record<NodeJS.Platform, string>> = {
  win32: 'Windows',
  darwin: 'macOS',
};

/** None of the library's own instrumentation: it would record requests and console lines. */
export function startClient(settings: ErrorReportSettings, app: DesktopApp): Scope {
  const client = new NodeClient({
    ...settings,
    transport: makeNodeTransport,
    stackParser: defaultStackParser,
    // The machine's name and the installation's path often hold the user's name.
    includeServerName: false,
    integrations: [
      dedupeIntegration(),
      linkedErrorsIntegration(),
      rewriteFramesIntegration({
        iteratee: ({ filename, ...frame }) => ({
          ...frame,
          filename: filename && reportedFile(filename, app.paths.root),
          // On Windows it is the whole path.
          module: undefined,
        }),
      }),
    ],
    beforeSend,
  });
  const scope = new Scope();
  scope.setClient(client);
  client.init();
  return scope
    .setContext('os', { name: SYSTEM_NAMES[app.platform] ?? 'Linux', kernel_version: release() })
    .setContext('app', { app_name: app.name, app_version: app.version })
    .setContext('device', {
      arch: arch(),
      memory_size: totalmem(),
      processor_count: availableParallelism(),
    });
}
