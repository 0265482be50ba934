/** What every report and breadcrumb of a page passes before it is kept or sent. */
import { fnv1a } from '@shared/core/fnv1a';
import type { ScrubbableBreadcrumb, ScrubbableEvent } from '@shared/error-reports/report';
import { isNoiseReport, scrubBreadcrumbWith, scrubEventWith } from '@shared/error-reports/scrub';

export const hashId = (id: string | null | undefined): string | undefined =>
  id ? fnv1a(id) : undefined;

export const beforeSend = <Event extends ScrubbableEvent>(event: Event): Event | null =>
  isNoiseReport(event) ? null : scrubEventWith(event, hashId);

export const beforeBreadcrumb = <Crumb extends ScrubbableBreadcrumb>(crumb: Crumb): Crumb =>
  scrubBreadcrumbWith(crumb, hashId);
