/*
 * Lays out label and value pairs in a grid under a title, where a value that is missing gets a
 * muted placeholder so that its label never stands alone.
 */
import type { ReactNode } from 'react';
import { NO_VALUE } from '@/lib/format';

/** Labelled facts under a heading, in as many of two columns as fit. */
export function FactGroup({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section>
      <h3 className="mb-2 font-semibold">{title}</h3>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(240px,1fr))] gap-x-6 gap-y-3">
        {children}
      </div>
    </section>
  );
}

/**
 * The test is for any falsy child, so an empty string, null and the number 0 all become NO_VALUE.
 * A zero that should be seen has to come as text, "0".
 */
export function Fact({ label, children }: { label: string; children: ReactNode }) {
  return (
    <dl>
      <dt className="text-2xs text-foreground-muted">{label}</dt>
      <dd className="selectable wrap-anywhere">
        {children || <i className="text-foreground-subtle">{NO_VALUE}</i>}
      </dd>
    </dl>
  );
}
