/*
 * Lays out one titled block of the editor, with the heading and its action on a shared line and
 * the optional hint below; the title also names the section for assistive technology.
 */
import type { ReactNode } from 'react';

interface EditorSectionProps {
  title: string;
  hint?: string;
  action: ReactNode;
  children: ReactNode;
}

export const EditorSection = ({ title, hint, action, children }: EditorSectionProps) => (
  <section aria-label={title} className="flex flex-col gap-2 py-3">
    <header>
      <div className="-mr-2 flex h-7 items-center justify-between">
        <h3 className="font-semibold">{title}</h3>
        {action}
      </div>
      {hint && <p className="text-2xs text-foreground-muted">{hint}</p>}
    </header>
    {children}
  </section>
);
