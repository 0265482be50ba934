import type { FlavorId } from '@shared/brand/brands';
import { notFound } from '../http/refusal';
import { json } from '../http/reply';
import { openRoute } from '../http/routes';
import { SideHost } from '../http/side-host';

/** Of Windows, macOS and Linux. */
const MANIFESTS = ['latest.yml', 'latest-mac.yml', 'latest-linux.yml'] as const;

export interface Release {
  readonly version: string;
  /** The package's file name. */
  readonly path: string;
}

const FOLDER = '/app-updates/:flavour/stable';

/** Publishes which version is recommended, and which is the newest of each platform. */
export class ReleaseHost {
  /** Answered as it stands, so that a test can publish a faulty one. */
  policy: unknown = { schemaVersion: 1, apps: { desktop: {} } };
  /** What the manifests tell; one without a release is missing from the feed. */
  readonly manifests = new Map<(typeof MANIFESTS)[number], Release>();

  readonly host = new SideHost([
    openRoute(`GET ${FOLDER}/policy.json`, () => json(this.policy)),
    ...MANIFESTS.map((name) =>
      openRoute(`GET ${FOLDER}/${name}`, () => {
        const release = this.manifests.get(name);
        if (!release) throw notFound(name);
        const body = `version: ${release.version}\npath: ${release.path}\n`;
        return { status: 200, headers: { 'Content-Type': 'text/yaml' }, body };
      }),
    ),
  ]);

  /** Where the policy and the manifests of a flavour lie. */
  feedOf(flavour: FlavorId): string {
    return `${this.host.url}${FOLDER.replace(':flavour', flavour)}`;
  }
}
