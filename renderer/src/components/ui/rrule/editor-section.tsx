import { type ReactNode, useId } from 'react';

export const Caption = ({ id, children }: { id?: string; children: ReactNode }) => (
  <p id={id} className="mb-1 font-medium">
    {children}
  </p>
);

interface EditorSectionProps {
  title: string;
  children: ReactNode;
}

/** Controls under a caption that also names them as a group. */
export function EditorSection({ title, children }: EditorSectionProps) {
  const id = useId();
  return (
    <fieldset aria-labelledby={id} className="min-w-0">
      <Caption id={id}>{title}</Caption>
      {children}
    </fieldset>
  );
}
