/*
 * Works out where the endpoint, the connection files and the connector script lie. The script
 * belongs to the application's own folder, the rest is derived from the user data folder.
 */
import { join } from 'node:path';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { desktop } from '../../../platform/current';
import { socketAddress } from '../../../platform/socket-address';
import { sha256 } from '../../sha256';

export const CONNECTOR_FILE = 'bridge.cjs';

export const aiFolder = () => join(desktop().app.userData, 'ai');

/** The same in every run, since connection files keep it. */
export function endpointAddress(): string {
  const { userData, paths } = desktop().app;
  // Part of a hash of the folder's path keeps the name short and still differs between user data
  // folders.
  const name = `${BRAND_CONFIG.flavorId}-ai-${sha256(userData).slice(0, 16)}`;
  return socketAddress(aiFolder(), 'mcp.sock', name, paths.temporary);
}

export const connectionFilePath = (connectionId: string): string =>
  join(aiFolder(), `${connectionId}.json`);

export const connectorPath = (): string =>
  join(desktop().app.paths.root, 'resources', 'mcp', CONNECTOR_FILE);
