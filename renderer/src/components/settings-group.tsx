/*
 * Lays out settings: a section that carries its title as heading and accessible name, and rows
 * that set a label beside its control.
 */
import type { ReactNode } from 'react';

export const SettingsGroup = ({ title, children }: { title: string; children: ReactNode }) => (
  <section aria-label={title} className="pt-6">
    <h2 className="mb-2 border-hairline border-b pb-2 font-semibold">{title}</h2>
    {children}
  </section>
);

export interface SettingsRowProps {
  label: ReactNode;
  description?: ReactNode;
  /** The control. */
  children: ReactNode;
}

/**
 * The text grows from a basis, so a control that no longer fits beside it wraps below.
 */
export const SettingsRow = ({ label, description, children }: SettingsRowProps) => (
  <div className="flex min-h-11 flex-wrap items-center justify-between gap-x-6 gap-y-2 py-1">
    <div className="min-w-0 flex-1 basis-60">
      <div className="font-medium">{label}</div>
      {description && <p className="text-2xs text-foreground-muted">{description}</p>}
    </div>
    {children}
  </div>
);
