/*
 * Frames the fields of a picker with a heading and a close button. The ref that useEditorFocus
 * gets covers the children alone, so the close button stays outside it. The wrapper generates no
 * box of its own, so the section's gap still applies between the children.
 */
import { type ReactNode, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useEditorFocus } from '@/hooks/use-editor-focus';

export function CoursePickerFrame({
  heading,
  onClose,
  children,
}: {
  heading: string;
  onClose: () => void;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  const fields = useRef<HTMLDivElement>(null);
  useEditorFocus(fields);
  return (
    <section aria-label={heading} className="flex flex-col gap-3 border-hairline border-b pb-4">
      <div className="flex h-7 items-center justify-between">
        <h3 className="font-semibold">{heading}</h3>
        <GlyphButton icon="close" label={t('kb.form.cancel')} onClick={onClose} />
      </div>
      <div ref={fields} className="contents">
        {children}
      </div>
    </section>
  );
}
