/*
 * Draws a block with a line above it, a heading and the given children.
 */
import type { ReactNode } from 'react';

export const TaskSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="flex flex-col gap-2 border-hairline border-t pt-4">
    <h3 className="font-semibold">{title}</h3>
    {children}
  </section>
);
