/** What the application hands to the error reporting, and what its hooks get to see. */
import type { UnknownRecord } from '../core/guards';

export interface ReportOptions {
  readonly level?: 'warning' | 'error' | 'fatal';
  readonly tags?: Readonly<Record<string, string>>;
  readonly extra?: UnknownRecord;
}

export interface Breadcrumb {
  readonly category: string;
  readonly level: 'info' | 'warning' | 'error';
  readonly message: string;
  readonly data?: UnknownRecord;
}

export interface ScrubbableBreadcrumb {
  message?: string;
  data?: UnknownRecord;
}

/** The fields of an outgoing event that may hold personal data. */
export interface ScrubbableEvent {
  user?: { id?: string | number; email?: string; ip_address?: string | null };
  message?: string;
  request?: { url?: string; query_string?: unknown };
  exception?: { values?: { type?: string; value?: string }[] };
  extra?: UnknownRecord;
  tags?: UnknownRecord;
  contexts?: UnknownRecord;
  breadcrumbs?: ScrubbableBreadcrumb[];
}
