/** The top-level lines of a feed's manifest, such as `version` and `path`. */
export type ReleaseManifest = Readonly<Partial<Record<string, string>>>;

export function manifestName(platform: NodeJS.Platform) {
  if (platform === 'win32') return 'latest.yml';
  return platform === 'darwin' ? 'latest-mac.yml' : 'latest-linux.yml';
}

/** Nested lines are skipped, and the first line of a name wins. */
export function parseLatestManifest(text: string): ReleaseManifest {
  const entries = text.split(/\r?\n/).flatMap((line) => {
    const [, name, value = ''] = /^([a-z]+):(.*)$/i.exec(line) ?? [];
    return name ? [[name, value.trim().replace(/^['"]|['"]$/g, '')] as const] : [];
  });
  return Object.fromEntries(entries.reverse());
}

export const formatManifest = (manifest: object): string =>
  Object.entries(manifest)
    .map(([name, value]) => `${name}: ${value}\n`)
    .join('');

export const feedAddress = (feedUrl: string, path: string) =>
  `${feedUrl.replace(/\/+$/, '')}/${path}`;
