/*
 * Holds the English and German wording of the payments page, English first in each pair. Many keys
 * are put together at run time from a state or a stored value, so a search for the full key may
 * find no use. The account card, for example, reads `label`, `hint` and `action` under `missing`,
 * `onboarding` or `connected`, and the offer form reads `serviceKind` and `interval` by the value
 * of each option. Renaming such a key means changing the value or the code that builds it.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Placeholders must match what the callers pass: `perInterval` gets `price` and `interval`, and
 * `refundMessage` gets `name` and `amount`. With “49,90 EUR” and “month”, the first reads “49,90
 * EUR per month”, which a test expects word for word. The hint under `missing` speaks of
 * connecting and of finishing, because that state also covers a setup begun earlier. `satisfies`
 * checks the pairs and keeps the keys exact.
 */
export const words = {
  payments: {
    unavailable: [
      'Payments are not available in this version',
      'Zahlungen sind in dieser Version nicht verfügbar',
    ],
    subtitle: ['Sell coaching through a link', 'Coaching über einen Link verkaufen'],
    account: {
      title: ['Payment account', 'Zahlungskonto'],
      missing: {
        label: ['Not ready yet', 'Noch nicht bereit'],
        hint: [
          'Connect an account or finish its setup to receive payments.',
          'Verbinde ein Konto oder schließe seine Einrichtung ab, um Zahlungen zu erhalten.',
        ],
        action: ['Connect account', 'Konto verbinden'],
      },
      onboarding: {
        label: ['Setup under way', 'Einrichtung läuft'],
        hint: [
          'Finish the setup in your browser. This page then updates itself.',
          'Schließe die Einrichtung im Browser ab. Diese Seite aktualisiert sich dann von selbst.',
        ],
        action: ['Continue setup', 'Einrichtung fortsetzen'],
      },
      connected: {
        label: ['Connected', 'Verbunden'],
        hint: [
          'Clients can buy your published offers.',
          'Klienten können deine veröffentlichten Angebote kaufen.',
        ],
        action: ['Open dashboard', 'Dashboard öffnen'],
      },
    },
    serviceKind: {
      subscription: ['Subscription', 'Abo'],
      package: ['Package', 'Paket'],
      session: ['Single session', 'Einzeltermin'],
    },
    interval: { week: ['week', 'Woche'], month: ['month', 'Monat'], year: ['year', 'Jahr'] },
    offerStatus: {
      draft: ['Draft', 'Entwurf'],
      published: ['Published', 'Veröffentlicht'],
      archived: ['Archived', 'Archiviert'],
    },
    purchaseStatus: {
      succeeded: ['Paid', 'Bezahlt'],
      pending: ['Pending', 'Ausstehend'],
      failed: ['Failed', 'Fehlgeschlagen'],
      refunded: ['Refunded', 'Erstattet'],
    },
    offers: {
      title: ['Offers', 'Angebote'],
      new: ['New offer', 'Neues Angebot'],
      emptyTitle: ['No offers yet', 'Noch keine Angebote'],
      emptyBody: [
        'Create an offer, publish it and share its link.',
        'Erstelle ein Angebot, veröffentliche es und teile den Link.',
      ],
      perInterval: ['{{price}} per {{interval}}', '{{price}} pro {{interval}}'],
      copyLink: ['Copy link', 'Link kopieren'],
      linkCopied: ['Link copied', 'Link kopiert'],
      publish: ['Publish', 'Veröffentlichen'],
      unpublish: ['Unpublish', 'Zurückziehen'],
      delete: ['Delete', 'Löschen'],
      deletePrompt: ['Delete this offer?', 'Dieses Angebot löschen?'],
      confirm: ['Delete', 'Löschen'],
      cancel: ['Cancel', 'Abbrechen'],
    },
    form: {
      price: ['Price', 'Preis'],
      currency: ['Currency', 'Währung'],
      interval: ['Billed per', 'Abrechnung pro'],
      create: ['Create offer', 'Angebot erstellen'],
      titleRequired: ['Enter a title.', 'Gib einen Titel ein.'],
      priceInvalid: ['Enter a price such as 49,90.', 'Gib einen Preis wie 49,90 ein.'],
    },
    purchases: {
      title: ['Purchases', 'Käufe'],
      buyer: ['Buyer', 'Käufer'],
      offer: ['Offer', 'Angebot'],
      date: ['Date', 'Datum'],
      amount: ['Amount', 'Betrag'],
      emptyTitle: ['No purchases yet', 'Noch keine Käufe'],
      emptyBody: [
        'What clients buy through your links appears here.',
        'Hier steht, was Klienten über deine Links kaufen.',
      ],
      refund: ['Refund', 'Erstatten'],
      refundTitle: ['Refund this purchase?', 'Diesen Kauf erstatten?'],
      refundMessage: [
        '{{name}} gets {{amount}} back. This cannot be undone.',
        '{{name}} erhält {{amount}} zurück. Das lässt sich nicht rückgängig machen.',
      ],
    },
  },
} satisfies Words;
