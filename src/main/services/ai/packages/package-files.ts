/*
 * Lays out the install package of an assistant as a map from paths to bytes, ready to be zipped.
 * The provider picks one of two layouts, and both contain the connector, a description of how to
 * start it, and instructions for the assistant and the user. The start command always comes from
 * connectorLaunch, which passes the path of the connection file in an environment variable. The
 * paths inside a package refer to each other, so an entry can't be moved alone.
 */
import { aiWorkingInstructions } from '@shared/ai/working-instructions';
import { CONNECTOR_FILE } from '../endpoint/endpoint-paths';

/**
 * Relative to the root of the bundle or the plugin, and used both to store the connector and to
 * start it, so the two can't drift apart.
 */
const CONNECTOR = `server/${CONNECTOR_FILE}`;
const PLUGIN_SCHEMAS = 'https://agent-plugins.org/schemas/1.0.0';

export interface AiPackageOptions {
  readonly provider: 'claude' | 'chatgpt';
  /**
   * Also becomes a folder name and part of several paths in the plugin, so it has to suit both.
   */
  readonly name: string;
  readonly displayName: string;
  readonly publisher: string;
  /**
   * Used by the plugin only; the claude bundle is started with the command node.
   */
  readonly executable: string;
  readonly connectionFile: string;
  /**
   * The content of the connector, not its path.
   */
  readonly bridge: Uint8Array;
}

type Files = Readonly<Record<string, string | Uint8Array>>;

const json = (value: unknown) => JSON.stringify(value, null, 2);
/**
 * Ends each text with a line break, the last one included.
 */
const lines = (...texts: string[]) => texts.map((text) => `${text}\n`).join('');

/** How an assistant starts the connector. */
export const connectorLaunch = (command: string, connector: string, connectionFile: string) => ({
  command,
  args: [connector],
  env: { QUORVANDEL_CONNECTION_FILE: connectionFile },
});

/**
 * The part that both manifests share, so that version and description agree.
 */
const about = ({ displayName, publisher }: AiPackageOptions) => ({
  version: '1.0.0',
  description: `Freigegebener Kundenkontext und bestätigte Fachaktionen in ${displayName}`,
  author: { name: publisher },
});

/**
 * The escaped dollar sign keeps the __dirname placeholder as plain text in the manifest, since the
 * folder is known only once the bundle is installed.
 */
const claudeBundle = (options: AiPackageOptions): Files => ({
  [CONNECTOR]: options.bridge,
  'manifest.json': json({
    manifest_version: '0.3',
    name: options.name,
    display_name: options.displayName,
    ...about(options),
    server: {
      type: 'node',
      entry_point: CONNECTOR,
      mcp_config: connectorLaunch('node', `\${__dirname}/${CONNECTOR}`, options.connectionFile),
    },
    tools_generated: true,
    prompts_generated: true,
  }),
  'WORKING-INSTRUCTIONS.txt': aiWorkingInstructions(options.displayName),
  'INSTALL.txt': lines(
    'DE: In Claude Desktop > Einstellungen > Erweiterungen diese .mcpb installieren.',
    'EN: Install this .mcpb in Claude Desktop > Settings > Extensions.',
  ),
});

/**
 * The marketplace leads to the plugin's folder, and the server list in it to the connector. For
 * the name x-ai, the source is ./plugins/x-ai and the connector lies in its server folder.
 */
function chatGptPlugin(options: AiPackageOptions): Files {
  const { name, displayName, executable, connectionFile } = options;
  const plugin = `plugins/${name}`;
  const instructions = aiWorkingInstructions(displayName);
  // PLUGIN_ROOT stays in the text as a placeholder, too, whereas the executable and the connection
  // file are paths on this computer.
  const launch = connectorLaunch(executable, `\${PLUGIN_ROOT}/${CONNECTOR}`, connectionFile);
  return {
    [`${plugin}/${CONNECTOR}`]: options.bridge,
    [`${plugin}/skills/${name}/SKILL.md`]: lines(
      '---',
      `name: ${name}`,
      `description: Read authorized client data and prepare trainer-approved coaching actions in ${displayName}.`,
      '---',
      '',
      instructions,
    ),
    [`${plugin}/plugin.json`]: json({
      $schema: `${PLUGIN_SCHEMAS}/plugin.schema.json`,
      name,
      ...about(options),
      extensions: { 'com.openai': { requires_local_executor: true } },
    }),
    [`${plugin}/mcp.json`]: json({
      $schema: `${PLUGIN_SCHEMAS}/mcp.schema.json`,
      mcpServers: { [name]: { type: 'stdio', ...launch } },
    }),
    '.agents/plugins/marketplace.json': json({
      name: `${name}-local`,
      interface: { displayName },
      plugins: [
        {
          name,
          source: { source: 'local', path: `./${plugin}` },
          policy: { installation: 'AVAILABLE', authentication: 'ON_INSTALL' },
          category: 'Productivity',
        },
      ],
    }),
    'WORKING-INSTRUCTIONS.txt': instructions,
    'INSTALL.txt': lines(
      'DE: ZIP entpacken. Den entpackten Ordner als lokale Plugin-Quelle in deinem unterstützten ChatGPT-Desktop-Client hinzufügen, z. B. mit codex plugin marketplace add <Ordner>. App neu starten, im Plugin-Verzeichnis die lokale Quelle auswählen und das Plugin installieren.',
      'EN: Extract ZIP. Register the extracted folder as a local marketplace in a supported ChatGPT desktop client, e.g. codex plugin marketplace add <folder>. Restart, select this source in the Plugins Directory and install the plugin.',
    ),
  };
}

/** The entries of an assistant's install package, in order. */
export function aiPackageFiles(options: AiPackageOptions): Map<string, Uint8Array> {
  const files = options.provider === 'claude' ? claudeBundle(options) : chatGptPlugin(options);
  // Text becomes UTF-8, bytes are copied, and the map keeps the order in which the layout lists
  // its entries.
  return new Map(Object.entries(files).map(([path, content]) => [path, Buffer.from(content)]));
}
