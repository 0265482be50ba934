/*
 * Draws the writing area of the chat: prompt buttons, the text field, and the buttons to copy,
 * cancel and send. The draft belongs to the caller, so each edit goes out through onDraft and
 * comes back as a prop. Enter and the send button obey the same condition, canSend, and end in
 * onSend, which carries no text because the caller already has the draft.
 */
import type { AiChatView } from '@shared/ai/chat-view';
import { MAX_DRAFT_LENGTH } from '@shared/ai/chat-vocabulary';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { GlyphButton } from '@/components/ui/glyph-button';
import { Spinner } from '@/components/ui/spinner';
import { Textarea } from '@/components/ui/textarea';
import { copyText } from '@/lib/copy-text';

/**
 * Each name completes two translation keys, one for the button's label and one for the text it
 * adds. Without a contract in the view only inspect is offered.
 */
const QUICK_PROMPTS = ['inspect', 'workout', 'nutrition'] as const;

interface ChatComposerProps {
  view: AiChatView;
  draft: string;
  isReady: boolean;
  isPending: boolean;
  onDraft: (draft: string) => void;
  onSend: () => void;
  onCancel: () => void;
}

export function ChatComposer(props: ChatComposerProps) {
  const { view, draft, isReady, isPending, onDraft, onSend, onCancel } = props;
  const { t } = useTranslation();
  const isBlank = draft.trim() === '';
  const canSend = isReady && !isPending && !isBlank;
  const field = useRef<HTMLTextAreaElement>(null);
  // Adds the view as JSON below the trimmed draft, so that the pasted text still says what it
  // refers to.
  const copy = () =>
    copyText(`${draft.trim()}\n\n${t('aiChat.copiedView')} ${JSON.stringify(view)}`);

  return (
    <div className="space-y-2">
      <div className="flex flex-wrap gap-1">
        {QUICK_PROMPTS.filter((name) => view.contractId || name === 'inspect').map((name) => (
          <Button
            key={name}
            variant="secondary"
            size="sm"
            disabled={isPending}
            onClick={() => {
              // The text is appended, never put in place of the draft. With an empty draft
              // trimStart removes the joining blank; "Hello" keeps it, as "Hello " plus the
              // prompt.
              onDraft(`${draft} ${t(`aiChat.promptTexts.${name}`)}`.trimStart());
              field.current?.focus();
            }}
          >
            {t(`aiChat.prompts.${name}`)}
          </Button>
        ))}
      </div>
      <Textarea
        ref={field}
        aria-label={t('aiChat.input')}
        placeholder={t('aiChat.placeholder')}
        rows={3}
        maxLength={MAX_DRAFT_LENGTH}
        value={draft}
        // Not disabled: that would take the focus away with every message.
        readOnly={isPending}
        onChange={({ target }) => onDraft(target.value)}
        onKeyDown={(event) => {
          // Shift+Enter makes a new line, and an Enter that confirms an input method's composition
          // must not send.
          if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
          // Comes before the check of canSend, so that Enter adds no line break even when nothing
          // can be sent.
          event.preventDefault();
          // Held while the AI can't be reached, it would send as often as it repeats.
          if (canSend && !event.repeat) onSend();
        }}
      />
      <div className="flex items-center gap-2">
        <GlyphButton
          icon="copy"
          label={t('aiChat.copyInstruction')}
          disabled={isBlank}
          onClick={copy}
        />
        <span className="flex flex-1 justify-end">
          {isPending && <Spinner size="sm" label={t('aiChat.working')} />}
        </span>
        {isPending && (
          <Button variant="ghost" size="sm" onClick={onCancel}>
            {t('aiChat.cancel')}
          </Button>
        )}
        <Button
          variant="primary"
          size="sm"
          disabled={!canSend}
          onClick={() => {
            // Sending disables this button, so the focus moves to the field first and isn't lost
            // with it.
            field.current?.focus();
            onSend();
          }}
        >
          {t('aiChat.send')}
        </Button>
      </div>
    </div>
  );
}
