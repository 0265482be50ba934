/*
 * Prepares a client by e-mail address and then leads to that client's workspace. The dialog has
 * two stages: a form and, once the preparation hook has a result, a summary that says whose
 * account it is. The name of an existing account comes from the lookup store, so the way to the
 * workspace stays shut until the profile is there. If the address turns out to be somebody else's,
 * the user can return to the form.
 */
import type { ClientPreparationResult } from '@shared/clients/preparation';
import { foldExerciseSearchText } from '@shared/exercises/search-text';
import { joinName } from '@shared/people/display-name';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Button, ConfirmDialog, Dialog, Input } from '@/components/ui';
import { useDraftForm } from '@/hooks/use-draft-form';
import { isEmailAddress } from '@/lib/email-address';
import { friendlyError } from '@/lib/friendly-error';
import { clientTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';
import { useClientPreparation } from '../../hooks/use-client-preparation';

/**
 * Also a marker: `sent === EMPTY` compares by reference and holds only until the first successful
 * save. That is how the form knows whether to focus the first name or, after a return, the
 * address.
 */
const EMPTY = { email: '', first_name: '', last_name: '', title: '' };

/**
 * Empty pieces are removed, so a blank name gives no words at all.
 */
const wordsOf = (name: string) => foldExerciseSearchText(name).split(' ').filter(Boolean);

/**
 * True if `name` has at least one word that `than` lacks; order and repetition don't matter. “Noor
 * Krämer” says more than “Noor”, but not the reverse, and a blank name never says more.
 */
const saysMore = (name: string, than: string) =>
  wordsOf(name).some((word) => !wordsOf(than).includes(word));

export function ClientPreparationDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { prepare, refresh, result, isSynced, error, startAgain } = useClientPreparation();
  const [isAsking, setAsking] = useState(false);
  // The fields as last sent. They outlive the form stage, since the summary compares the typed
  // name with the owner's.
  const [sent, setSent] = useState(EMPTY);
  const form = useDraftForm({
    initial: sent,
    // Only the address is checked, without the spaces around it. The names and the title may stay
    // blank.
    validate: ({ email }) => ({
      email: !isEmailAddress(email.trim()) && t('clients.information.emailInvalid'),
    }),
    async save(fields) {
      // With a result at hand, no second request goes out. If the request fails, the line after it
      // is skipped and `sent` keeps its earlier value.
      if (!result) await prepare.mutateAsync(fields);
      setSent(fields);
    },
    discard: onClose,
  });
  // Undefined until the profile is in the store. The selector subscribes to it, so the dialog
  // renders again by itself when it arrives.
  const person = useLookupStore(({ profiles }) => profiles.get(result?.user_id ?? ''));
  const owner = joinName(person?.first_name, person?.last_name);
  // Compared with the owner in both directions below. Typed “Noor Krämer” against “Aylin Krämer”
  // differs both ways, so the account is somebody else's. Against “Noor” only the typed name says
  // more, which counts as the same person.
  const typed = joinName(sent.first_name, sent.last_name);
  // A new account goes by what was typed, an existing one by its own name. The address fills in
  // when that is blank.
  const name = (result?.new_user ? typed : owner) || sent.email;
  // Couples may share an address, which stands for one account. Many accounts lack a name, or both.
  const isOthers = result?.new_user === false && saysMore(typed, owner) && saysMore(owner, typed);
  // Asks first if there is input to lose. The confirmation then calls onClose directly, because
  // coming back through here would ask again.
  const close = () => (form.isDirty ? setAsking(true) : onClose());
  const alert = error && (
    <p role="alert" className="col-span-full text-danger-ink">
      {friendlyError(error)}
    </p>
  );

  // `isReady` asks for the person too: without the profile the owner is blank and `isOthers` stays
  // false, so the workspace could open before it is clear whose it is. For a new account,
  // `isSynced` isn't required.
  return (
    <>
      <Dialog
        open
        onClose={close}
        dismissable={!form.isSaving}
        title={t('clients.preparation.title')}
        description={!result && t('clients.preparation.intro')}
      >
        {result ? (
          <PreparedClient
            result={result}
            name={name}
            missing={isOthers ? typed : undefined}
            onRetype={startAgain}
            isReady={person !== undefined && (isSynced || result.new_user)}
            isRefreshing={refresh.isPending}
            onRefresh={() => refresh.mutate(result)}
            onClose={onClose}
          >
            {alert}
          </PreparedClient>
        ) : (
          <form noValidate onSubmit={form.onSubmit} className="grid grid-cols-2 gap-4">
            <fieldset disabled={form.isSaving} className="contents">
              <Input
                autoFocus={sent === EMPTY}
                label={t('clients.information.firstName')}
                maxLength={100}
                {...form.field('first_name')}
              />
              <Input
                label={t('clients.information.lastName')}
                maxLength={100}
                {...form.field('last_name')}
              />
              <div className="col-span-full grid gap-4">
                <Input
                  autoFocus={sent !== EMPTY}
                  label={t('clients.information.email')}
                  type="email"
                  maxLength={255}
                  {...form.field('email')}
                />
                <Input
                  label={t('clients.preparation.contractTitle')}
                  maxLength={200}
                  {...form.field('title')}
                />
              </div>
            </fieldset>
            {alert}
            <FormButtons
              submitLabel={t('clients.preparation.submit')}
              isSaving={form.isSaving}
              onCancel={close}
            />
          </form>
        )}
      </Dialog>
      <ConfirmDialog
        open={isAsking}
        title={t('common.discardQuestion')}
        confirmLabel={t('common.discard')}
        onConfirm={onClose}
        onCancel={() => setAsking(false)}
      />
    </>
  );
}

interface PreparedClientProps {
  result: ClientPreparationResult;
  name: string;
  /** Whom the user wanted to prepare, where the address has turned out to be somebody else's. */
  missing: string | undefined;
  /**
   * Leads back to the form, which is filled with what was sent.
   */
  onRetype: () => void;
  /** Its rows are in the mirror. */
  isReady: boolean;
  isRefreshing: boolean;
  onRefresh: () => void;
  onClose: () => void;
  children: ReactNode;
}

/**
 * If the address is somebody else's, going back becomes the main button and takes the focus, and
 * the workspace button turns secondary. The note that all is ready is then left out, but the one
 * about waiting still shows.
 */
function PreparedClient({
  result,
  name,
  missing,
  onRetype,
  isReady,
  isRefreshing,
  onRefresh,
  onClose,
  children,
}: PreparedClientProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-col gap-3">
      <p>
        {missing
          ? t('clients.preparation.belongsTo', { owner: name, name: missing })
          : t(result.new_user ? 'clients.preparation.created' : 'clients.preparation.linked', {
              name,
            })}
      </p>
      {!(missing && isReady) && (
        <p role="status" className="text-foreground-muted">
          {t(isReady ? 'clients.preparation.ready' : 'clients.preparation.waiting')}
        </p>
      )}
      {children}
      <div className="flex justify-end gap-2">
        {!isReady && (
          <Button variant="secondary" loading={isRefreshing} onClick={onRefresh}>
            {t('clients.preparation.refresh')}
          </Button>
        )}
        {missing && (
          <Button autoFocus onClick={onRetype}>
            {t('clients.preparation.otherAddress')}
          </Button>
        )}
        <Button
          variant={missing ? 'secondary' : 'primary'}
          // Takes the focus once it can be pressed, for whoever goes on with Enter.
          key={String(isReady)}
          autoFocus={!missing}
          disabled={!isReady}
          onClick={() => {
            // The button is disabled until `isReady`, so the name is settled by now and the tab
            // doesn't open under a provisional one.
            openTab(clientTab(result.user_id, name));
            onClose();
          }}
        >
          {t('clients.preparation.open')}
        </Button>
      </div>
    </div>
  );
}
