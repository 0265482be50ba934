import type { MetricViewer } from '@shared/activity/metric-detail';
import { HUMAN_SOURCE_TYPES } from '@shared/metrics/active-sources';
import { consentCategoryOf } from '@shared/metrics/catalogue';
import { resolveMetricConsent } from '@shared/metrics/consent';
import { allKeysFor } from '@shared/metrics/keys';
import { mostPermissiveRole } from '@shared/sdk/permission-checker';
import {
  captureMetricReadContext,
  throwMetricReadContextChanged,
} from '../../metrics/read-context';
import { mainSdkService } from '../../sdk/main-sdk-service';
import type { ClientFrame } from '../client-frame';
import { healthConsentRows } from '../consent-rows';

export interface Viewer {
  readonly userId: string;
  readonly companyId: string;
  readonly role: string;
  /** Call after every wait. */
  assertCurrent(): void;
}

/** The viewer, from the session. What a page says about itself is only compared, never trusted. */
export function sessionViewer({ viewerUserId, companyId }: MetricViewer): Viewer {
  const { context, assertCurrent } = captureMetricReadContext();
  if (
    (viewerUserId || context.actor) !== context.actor ||
    (companyId || context.company) !== context.company
  ) {
    throwMetricReadContextChanged();
  }
  const role = mostPermissiveRole(mainSdkService.getUserRoles());
  return { userId: context.actor, companyId: context.company, role, assertCurrent };
}

/**
 * What the viewer may read of a metric. Without a consent only the readings of devices are withheld:
 * then `sources` holds what is left. After a withdrawal the reader has none of it.
 */
export function metricConsent(client: ClientFrame, viewer: Viewer, metricKey: string) {
  const category = consentCategoryOf(metricKey) ?? null;
  const { verdict, entitled } = resolveMetricConsent({
    metricKey,
    category,
    viewerIsSubject: viewer.userId === client.userId,
    viewerRole: viewer.role,
    companyId: viewer.companyId,
    rows: category ? healthConsentRows(client, viewer.companyId, category) : [],
  });
  const sources = entitled ? undefined : HUMAN_SOURCE_TYPES;
  const mayRead =
    !sources ||
    client.reader.first('metric_entries', {
      where: {
        user_id: client.userId,
        metric_key: { in: allKeysFor(metricKey) },
        source_type: { in: sources },
      },
    }) !== null;
  return { sources, consent: { consent: verdict, consentCategory: category, withheld: !mayRead } };
}
