import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';

interface SpecimenProps {
  /** What is shown, by the name it has in the code. */
  name: string;
  children: ReactNode;
  className?: string;
}

/** One thing on show, under its name. */
export function Specimen({ name, children, className }: SpecimenProps) {
  return (
    <section className={cn('min-w-0', className)}>
      <h2 className="mb-3 text-2xs text-foreground-subtle">{name}</h2>
      {children}
    </section>
  );
}
