import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { FlavorId } from '@shared/brand/brands';
import { isOneOf } from '@shared/core/guards';
import {
  formatManifest,
  parseLatestManifest,
  type ReleaseManifest,
} from '@shared/updates/manifest';
import { notFound } from '../http/refusal';
import { json } from '../http/reply';
import { openRoute } from '../http/routes';
import { SideHost } from '../http/side-host';

/** Of Windows, macOS and Linux. */
const MANIFESTS = ['latest.yml', 'latest-mac.yml', 'latest-linux.yml'] as const;

const FOLDER = '/app-updates/:flavour/stable';

/** Publishes which version is recommended, and which is the newest of each platform. */
export class ReleaseHost {
  /** Served verbatim, so that a test can publish a broken one. */
  policy: unknown = { schemaVersion: 1, apps: { desktop: {} } };
  /** What the manifests announce; one without a release is missing from the feed. */
  readonly manifests = new Map<(typeof MANIFESTS)[number], ReleaseManifest>();
  /** By file name. */
  readonly packages = new Map<string, Uint8Array>();

  readonly host = new SideHost([
    openRoute(`GET ${FOLDER}/policy.json`, () => json(this.policy)),
    ...MANIFESTS.map((name) =>
      openRoute(`GET ${FOLDER}/${name}`, () => {
        const release = this.manifests.get(name);
        if (!release) throw notFound(name);
        const body = formatManifest(release);
        return { status: 200, headers: { 'Content-Type': 'text/yaml' }, body };
      }),
    ),
    openRoute(`GET ${FOLDER}/:name`, ({ params: { name = '' } }) => {
      const body = this.packages.get(name);
      if (!body) throw notFound(name);
      return { status: 200, headers: { 'Content-Type': 'application/gzip' }, body };
    }),
  ]);

  /** Publishes a folder that `npm run package` wrote. */
  publish(folder: string): void {
    for (const name of readdirSync(folder)) {
      const content = readFileSync(join(folder, name));
      if (isOneOf(MANIFESTS, name)) this.manifests.set(name, parseLatestManifest(String(content)));
      else this.packages.set(name, content);
    }
  }

  /** Where the policy and the manifests of a flavour are. */
  feedOf(flavour: FlavorId): string {
    return `${this.host.url}${FOLDER.replace(':flavour', flavour)}`;
  }
}
