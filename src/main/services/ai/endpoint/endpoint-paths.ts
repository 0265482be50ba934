import { join } from 'node:path';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { desktop } from '../../../platform/current';
import { sha256 } from '../../sha256';

/** macOS allows 104 bytes and Linux 108; a longer path is cut without an error. */
const MAX_SOCKET_PATH_BYTES = 100;

export const CONNECTOR_FILE = 'bridge.cjs';

export const aiFolder = () => join(desktop().app.userData, 'ai');

/** The same in every run, since connection files keep it. */
export function endpointAddress(): string {
  const { userData, paths } = desktop().app;
  const digest = sha256(userData).slice(0, 16);
  const name = `${BRAND_CONFIG.flavorId}-ai-${digest}`;
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  const preferred = join(aiFolder(), 'mcp.sock');
  return Buffer.byteLength(preferred) <= MAX_SOCKET_PATH_BYTES
    ? preferred
    : join(paths.temporary, name, 'mcp.sock');
}

export const connectionFilePath = (connectionId: string): string =>
  join(aiFolder(), `${connectionId}.json`);

export const connectorPath = (): string =>
  join(desktop().app.paths.root, 'resources', 'mcp', CONNECTOR_FILE);
