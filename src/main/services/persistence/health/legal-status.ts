import { isWhole } from '@shared/core/guards';
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import { z } from 'zod';

const legalDocument = z.object({ id: z.string(), sha256: z.string() });

const legalAcceptance = z.object({
  id: z.string(),
  actor_id: z.string(),
  kind: z.string().nullish(),
  scope: z.string().nullish(),
  document_id: z.string().nullish(),
  document_hash: z.string().nullish(),
  accepted_at: z.string().nullish(),
  withdrawn_at: z.string().nullish(),
});

const healthRequirement = z.object({
  scope: z.string(),
  status: z.string(),
  document: legalDocument.nullish(),
  acceptance: legalAcceptance.nullish(),
});

const erasure = z.object({
  id: z.string(),
  scope: z.string(),
  /** `completed`, or whatever the server is still doing, such as `deleting_media`. */
  status: z.string(),
  cutoff_at: z.string(),
});

const legalStatus = z.object({
  health_epochs: z.record(z.string(), z.unknown()).nullish(),
  requirements: z.array(z.looseObject({ kind: z.string() })),
  erasures: z.array(erasure).nullish(),
});

/** One version of a legal text. */
export type LegalDocument = Readonly<z.infer<typeof legalDocument>>;
/** The receipt for accepting one. */
export type LegalAcceptance = Readonly<z.infer<typeof legalAcceptance>>;
export type HealthRequirement = Readonly<z.infer<typeof healthRequirement>>;
export type Erasure = Readonly<z.infer<typeof erasure>>;

/** What the server's legal status says about the health consents of one user. */
export interface HealthStatus {
  readonly epochs: ConsentEpochs;
  readonly requirements: readonly HealthRequirement[];
  readonly erasures: readonly Erasure[];
}

export function parseLegalStatus(response: unknown): HealthStatus {
  const { health_epochs: epochs, requirements, erasures } = legalStatus.parse(response);
  return {
    epochs: Object.fromEntries(
      Object.entries(epochs ?? {}).map(([scope, epoch]) => [scope, parseEpoch(epoch)]),
    ),
    requirements: requirements
      .filter(({ kind }) => kind === 'health_consent')
      .map((requirement) => healthRequirement.parse(requirement)),
    erasures: erasures ?? [],
  };
}

function parseEpoch(epoch: unknown): number {
  if (isWhole(epoch, 0)) return epoch;
  throw new Error('Invalid health epoch');
}

/** The rows that one erasure removed on the server, page by page. */
export type ErasureManifest = (erasureId: string, cursor: string) => Promise<unknown>;

const manifestPage = z.object({
  items: z.array(
    // Tables of our own begin with an underscore; the server must not name them.
    z.object({ table: z.string().regex(/^[a-z][a-z_]*$/), id: z.string().min(1) }),
  ),
  has_more: z.boolean(),
  next_cursor: z.string().nullish(),
});

export type ManifestPage = Readonly<z.infer<typeof manifestPage>>;

export function parseManifestPage(response: unknown): ManifestPage {
  const page = manifestPage.safeParse(response);
  if (!page.success) throw new Error('Invalid erasure manifest');
  return page.data;
}
