/*
 * Sets form fields under a ruled heading whose title also names the region for screen readers.
 */
import type { ReactNode } from 'react';

export const FormSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <section aria-label={title} className="flex flex-col gap-3 border-hairline border-t pt-4">
    <h2 className="font-semibold">{title}</h2>
    {children}
  </section>
);
