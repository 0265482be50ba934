/*
 * Runs the local endpoint and hands out what an assistant needs to connect to it, either as a text
 * to paste or as a package to install. A connection is made by connect, which needs a started
 * endpoint; its id then leads to the configuration or the package. Both refer to the connection's
 * file by its path and don't contain what is in it.
 */
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import type { Server } from 'node:net';
import { join } from 'node:path';
import { requireAi } from '@shared/ai/ai-error';
import type { AiProvider } from '@shared/ai/records';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { desktop } from '../../platform/current';
import type { DesktopWindow } from '../../platform/desktop';
import { saveFile } from '../files/save-file';
import type { AiService } from './ai-service';
import { startAiPipe } from './endpoint/ai-pipe';
import { issueSecret } from './endpoint/connection-secrets';
import { connectionFilePath, connectorPath, endpointAddress } from './endpoint/endpoint-paths';
import { AiProtocolDispatcher } from './endpoint/protocol-dispatcher';
import { aiPackageFiles, connectorLaunch } from './packages/package-files';
import { zipFiles } from './packages/zip-files';

const { flavorId, appName, brandName } = BRAND_CONFIG;
const PACKAGE_NAME = `${flavorId}-ai`;

/** An assistant keeps these paths, and an update removes the folder of the running version. */
const lasting = (path: string) => desktop().app.lastingPath(path);

/** The local endpoint, and what a desktop assistant needs to reach it. */
export class OutsideAssistants {
  /**
   * Undefined until start has succeeded, and kept after stop, so running asks the server itself
   * whether it listens.
   */
  #server: Server | undefined;

  constructor(private readonly service: AiService) {}

  get running(): boolean {
    return this.#server?.listening === true;
  }

  async start(): Promise<void> {
    this.#server = await startAiPipe(endpointAddress(), new AiProtocolDispatcher(this.service));
  }

  stop(): void {
    // Refuses new connections from now on, but those already open last until they end.
    this.#server?.close();
  }

  async connect(provider: Exclude<AiProvider, 'integrated'>) {
    // Checked before anything is created, so that a refusal leaves no connection behind.
    requireAi(this.running, 'app_unavailable', 'Die lokale Verbindung ist nicht gestartet.');
    const connection = this.service.createConnection(provider);
    await issueSecret(connection.id);
    // Comes last, because configurationFor refuses a connection whose file doesn't exist.
    return { connection, configuration: this.configurationFor(connection.id) };
  }

  /** What a user pastes into an assistant that is set up by hand. */
  configurationFor(connectionId: string): string {
    const file = connectionFilePath(this.service.connection(connectionId).id);
    requireAi(
      this.running && existsSync(file),
      'app_unavailable',
      'Die lokale Verbindung ist nicht verfügbar.',
    );
    const launch = connectorLaunch(lasting(process.execPath), lasting(connectorPath()), file);
    return JSON.stringify({ mcpServers: { [flavorId]: launch } }, null, 2);
  }

  async exportExtension(connectionId: string, parent: DesktopWindow): Promise<{ saved: boolean }> {
    const { id, provider, name } = this.service.connection(connectionId);
    // Leaves claude and chatgpt, the two providers that aiPackageFiles has a layout for.
    requireAi(
      provider !== 'integrated',
      'unsupported',
      'Die interne Verbindung verwendet keine MCP-Installation.',
    );
    // The connector is copied into the package, but the connection file is only named, so the
    // package works just where that file exists.
    const files = aiPackageFiles({
      provider,
      name: PACKAGE_NAME,
      displayName: appName,
      publisher: brandName,
      executable: lasting(process.execPath),
      connectionFile: connectionFilePath(id),
      bridge: await readFile(connectorPath()),
    });
    // Both are the same kind of ZIP archive; only the extension differs.
    const extension = provider === 'claude' ? 'mcpb' : 'zip';
    const path = await desktop().dialogs.save({
      parent,
      title: appName,
      proposed: join(desktop().app.paths.downloads, `${PACKAGE_NAME}.${extension}`),
      filters: [{ name, extensions: [extension] }],
    });
    // Without a path, as after a cancelled dialog, nothing is written and saved is false. A failed
    // write rejects instead.
    if (path) await saveFile(path, zipFiles(files));
    return { saved: Boolean(path) };
  }
}
