/*
 * Explains how to connect an outside assistant: numbered steps, starter prompts to copy, and the
 * working instructions in a section that unfolds. It holds no state and calls nothing but
 * copyText, so what it shows depends only on the language, the shared texts and the optional
 * client.
 */
import { AI_PROMPT_NAMES, type AiPromptClient, aiStarterPrompt } from '@shared/ai/starter-prompts';
import { AI_WORKING_INSTRUCTIONS } from '@shared/ai/working-instructions';
import { useTranslation } from 'react-i18next';
import { SettingsGroup } from '@/components/settings-group';
import { Button } from '@/components/ui/button';
import { Disclosure } from '@/components/ui/disclosure';
import { copyText } from '@/lib/copy-text';

/**
 * The order is that of the numbered list. Each name completes a translation key, so Grant reads
 * ai.setupStepGrant; a new step needs its text under such a key.
 */
const STEPS = ['Connection', 'Chatgpt', 'Claude', 'Grant', 'Check'] as const;

/**
 * The client is only handed on to aiStarterPrompt and may be missing. A prompt is built when its
 * button is pressed, in the language that i18n has at that render.
 */
export function AiSetupGuide({ client }: { client?: AiPromptClient | undefined }) {
  const { t, i18n } = useTranslation();
  return (
    <SettingsGroup title={t('ai.setupGuideTitle')}>
      <div className="space-y-3 pt-1">
        <ol className="list-decimal space-y-1 pl-5">
          {STEPS.map((step) => (
            <li key={step}>{t(`ai.setupStep${step}`)}</li>
          ))}
        </ol>
        <p className="text-foreground-muted">{t('ai.setupTroubleshooting')}</p>
        <div>
          <h3 className="font-medium">{t('ai.starterPrompts')}</h3>
          <p className="text-2xs text-foreground-muted">{t('ai.starterPromptsHint')}</p>
        </div>
        <div className="flex flex-wrap gap-2">
          {AI_PROMPT_NAMES.map((name) => (
            <Button
              key={name}
              variant="secondary"
              size="sm"
              onClick={() => copyText(aiStarterPrompt(name, i18n.language, client))}
            >
              {t(`ai.prompts.${name}`)}
            </Button>
          ))}
        </div>
        <Disclosure title={t('ai.workingInstructions')}>
          <p className="text-2xs text-foreground-muted">{t('ai.workingInstructionsHint')}</p>
          <p className="whitespace-break-spaces">{AI_WORKING_INSTRUCTIONS}</p>
          <Button variant="secondary" size="sm" onClick={() => copyText(AI_WORKING_INSTRUCTIONS)}>
            {t('ai.copyInstructions')}
          </Button>
        </Disclosure>
      </div>
    </SettingsGroup>
  );
}
