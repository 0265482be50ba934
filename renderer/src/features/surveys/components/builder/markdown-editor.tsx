/*
 * Edits Markdown in a plain text area with a row of buttons for common marks. A button reads the
 * selection from the field, has applyMarkdownTool work out the new text and cursor, and passes the
 * text to onChange. The text is held by the parent, so the cursor can be set only after the new
 * value has come back.
 */
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Textarea } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { applyMarkdownTool, type MarkdownTool } from '../../lib/markdown-toolbar';

/**
 * The icon is also the React key and the last part of the translation key for the label, so a new
 * tool needs its own icon and a matching translation.
 */
const TOOLS = [
  { icon: 'bold', kind: 'wrap', fragment: '**' },
  { icon: 'italic', kind: 'wrap', fragment: '*' },
  { icon: 'heading', kind: 'linePrefix', fragment: '## ' },
  { icon: 'list', kind: 'linePrefix', fragment: '- ' },
  { icon: 'link', kind: 'insert', fragment: '[Text](https://)' },
] as const;

export function MarkdownEditor({
  questionId,
  value,
  onChange,
}: {
  questionId: string | undefined;
  value: string;
  onChange: (text: string) => void;
}) {
  const { t } = useTranslation();
  const areaRef = useRef<HTMLTextAreaElement>(null);

  function apply(tool: MarkdownTool): void {
    const area = areaRef.current;
    if (!area) return;
    // The selection offsets come from the field and the text from the prop; they fit together
    // because the field shows exactly that prop.
    const { text, cursor } = applyMarkdownTool(
      value,
      [area.selectionStart, area.selectionEnd],
      tool,
    );
    onChange(text);
    // The new text is in the field only after this event has been rendered.
    setTimeout(() => {
      // Focus may have gone to the clicked button, so it is brought back for typing to go on.
      // Equal start and end place a bare cursor and select nothing.
      area.focus();
      area.setSelectionRange(cursor, cursor);
    });
  }

  return (
    <div className="flex flex-col gap-1">
      <div className="flex gap-1">
        {TOOLS.map((tool) => (
          <GlyphButton
            key={tool.icon}
            icon={tool.icon}
            label={t(`surveys.builder.markdown.${tool.icon}`)}
            onClick={() => apply(tool)}
          />
        ))}
      </div>
      <Textarea
        ref={areaRef}
        id={`md-editor-${questionId}`}
        aria-label={t('surveys.builder.markdown.text')}
        rows={8}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
    </div>
  );
}
