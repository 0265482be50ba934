/*
 * Holds the texts of the help page and of its contact form, each as a pair with English first and
 * German second. The page reaches the category and question texts through keys it puts together
 * from ids, so the names of these properties are part of the lookup and cannot be changed here
 * alone. Double braces are filled in by the calling code, while $t() pulls in another entry of the
 * catalogue. The order on screen comes from FAQ_META, not from the order here.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * An entry under `faq` needs all of `q`, `a` and `searched`, and its id has to be listed in
 * FAQ_META before the page shows it: the id addClient leads to help.faq.addClient.q and its two
 * siblings. Both languages must use the same $t() keys and the same placeholder names, since the
 * caller passes one set of values for either. With the topic “Billing”, `defaultSubject` becomes
 * “Support request: Billing”. `satisfies` checks the shape against Words and still keeps the exact
 * keys in the type of `words`.
 */
export const words = {
  help: {
    subtitle: ['Answers, a tour, and how to reach us', 'Antworten, eine Tour und der Weg zu uns'],
    search: ['Search the questions', 'Fragen durchsuchen'],
    noMatch: ['No question matches your search', 'Keine Frage passt zu deiner Suche'],
    noMatchHint: ['Write to us instead.', 'Schreib uns stattdessen.'],
    categories: {
      gettingStarted: ['Getting started', 'Erste Schritte'],
      contracts: ['Contracts', 'Verträge'],
      goals: ['Goals', 'Ziele'],
      sync: ['Synchronisation', 'Synchronisierung'],
      alerts: ['Alerts', 'Hinweise'],
      account: ['Account and data', 'Konto und Daten'],
    },
    // Other words that people search for are in `searched`.
    // Places are quoted with $t(), so that an answer always uses the label that is on screen.
    faq: {
      addClient: {
        q: ['How do I add a client?', 'Wie füge ich einen Klienten hinzu?'],
        searched: ['new, invite', 'hinzufügen, neuer, einladen, anlegen, Kunden'],
        a: [
          'Open “$t(desktopNav.compact.company)”, then “$t(admin.sidebar.items.admin-invitations)”, and invite the client by e-mail. Only owners and managers can open that page. Trainers open “$t(nav.clients)” and press “$t(clients.preparation.title)”.',
          'Öffne „$t(desktopNav.compact.company)“, dann „$t(admin.sidebar.items.admin-invitations)“, und lade den Klienten per E-Mail ein. Nur Inhaber und Manager können diese Seite öffnen. Trainer öffnen „$t(nav.clients)“ und drücken „$t(clients.preparation.title)“.',
        ],
      },
      darkMode: {
        q: ['How do I switch between dark and light?', 'Wie wechsle ich zwischen dunkel und hell?'],
        searched: ['theme, colour, color, mode', 'wechseln, Modus, Farben, Design'],
        a: [
          'Open “$t(desktopNav.compact.settings)”, then “$t(settings.sidebar.appearance)”, and choose under “$t(settings.theme.label)”.',
          'Öffne „$t(desktopNav.compact.settings)“, dann „$t(settings.sidebar.appearance)“, und wähle unter „$t(settings.theme.label)“.',
        ],
      },
      renewContract: {
        q: ['How do I renew a contract?', 'Wie verlängere ich einen Vertrag?'],
        searched: ['extend, renewal, prolong', 'verlängern, Verlängerung, erneuern'],
        a: [
          'Owners and managers open the contract and press “$t(contracts.detail.renew)”. The new contract keeps the trainers and takes over on its first day. The client’s plans, habits and surveys go on.',
          'Inhaber und Manager öffnen den Vertrag und drücken „$t(contracts.detail.renew)“. Der neue Vertrag behält die Trainer und löst den alten an seinem ersten Tag ab. Pläne, Gewohnheiten und Fragebögen des Klienten laufen weiter.',
        ],
      },
      retention: {
        q: ['Where do I see how many clients stay?', 'Wo sehe ich, wie viele Klienten bleiben?'],
        searched: ['retention, churn, leave, cancel', 'Bindung, Abgänge, Kündigung'],
        a: [
          'Owners and managers see under “$t(desktopNav.compact.overview)”, in “$t(analytics.contractSection.title)”, how many contracts ended and how many of them were renewed.',
          'Inhaber und Manager sehen unter „$t(desktopNav.compact.overview)“ bei „$t(analytics.contractSection.title)“, wie viele Verträge endeten und wie viele davon verlängert wurden.',
        ],
      },
      weightGoal: {
        q: ['How do I set a weight goal?', 'Wie setze ich ein Gewichtsziel?'],
        searched: ['lose, gain, target', 'setzen, abnehmen, zunehmen, Zielgewicht'],
        a: [
          'Open the client, go to “$t(clients.workspace.sections.planning)” and add a goal under “$t(clients.panels.goals)”. Choose the weight as its metric; progress then follows the client’s entries.',
          'Öffne den Klienten, gehe zu „$t(clients.workspace.sections.planning)“ und lege unter „$t(clients.panels.goals)“ ein Ziel an. Wähle das Gewicht als Messwert; der Fortschritt folgt dann den Einträgen des Klienten.',
        ],
      },
      goalContract: {
        q: [
          'How do goals and contracts belong together?',
          'Wie hängen Ziele und Verträge zusammen?',
        ],
        searched: ['link, attach, connect', 'verbinden, verknüpfen, zuordnen'],
        a: [
          'A goal belongs to a contract. Open the contract, go to “$t(contracts.detail.tabs.goals)” and press “$t(contracts.detail.attachGoal)”.',
          'Ein Ziel gehört zu einem Vertrag. Öffne den Vertrag, gehe zu „$t(contracts.detail.tabs.goals)“ und drücke „$t(contracts.detail.attachGoal)“.',
        ],
      },
      changesVanish: {
        q: ['Why has my change disappeared?', 'Warum ist meine Änderung verschwunden?'],
        searched: ['lost, missing, undo, saved, gone', 'verloren, weg, fehlt, gespeichert'],
        a: [
          'If the server refuses a change, it is taken back with a notice, or kept under “$t(sync.unsent.title)” for you to decide. If it happens again, press “$t(syncDiagnosis.send)” under “$t(desktopNav.compact.settings)”, “$t(settings.sidebar.sync)”, and write to us.',
          'Lehnt der Server eine Änderung ab, wird sie mit einem Hinweis zurückgenommen oder wartet unter „$t(sync.unsent.title)“ auf deine Entscheidung. Passiert es wieder, drücke „$t(syncDiagnosis.send)“ unter „$t(desktopNav.compact.settings)“, „$t(settings.sidebar.sync)“, und schreib uns.',
        ],
      },
      offline: {
        q: ['Can I work offline?', 'Kann ich offline arbeiten?'],
        searched: ['internet, connection, train', 'Internet, ohne Netz, Zug'],
        a: [
          'Yes. Your data is on this computer, and your changes are sent once there is a connection; the status bar counts those that wait. Contracts, invitations, uploads, your own profile, clients’ app features and some analyses, such as insights and the goal timeline, need the server.',
          'Ja. Deine Daten liegen auf diesem Computer, und deine Änderungen werden gesendet, sobald eine Verbindung besteht; die Statusleiste zählt die wartenden. Verträge, Einladungen, Uploads, dein eigenes Profil, die App-Funktionen der Klienten und einige Analysen, etwa Einblicke und Zielverlauf, brauchen den Server.',
        ],
      },
      alertThreshold: {
        q: [
          'How do I change when I am notified about an inactive client?',
          'Wie ändere ich, wann ich über einen inaktiven Klienten benachrichtigt werde?',
        ],
        searched: ['days, threshold, warning, inactive', 'ändern, Schwelle, Warnung, inaktiv'],
        a: [
          'Open “$t(desktopNav.compact.settings)”, then “$t(settings.sidebar.alert-rules)”, and change the days of the rule “$t(settings.alertRules.kinds.no_workout.title)”. Only owners and managers can save alert rules.',
          'Öffne „$t(desktopNav.compact.settings)“, dann „$t(settings.sidebar.alert-rules)“, und ändere die Tage der Regel „$t(settings.alertRules.kinds.no_workout.title)“. Nur Inhaber und Manager können Hinweisregeln speichern.',
        ],
      },
      wrongAlerts: {
        q: ['Why does an alert seem wrong?', 'Warum wirkt ein Hinweis falsch?'],
        searched: ['false, warning', 'Warnung, Fehlalarm, stimmt nicht'],
        a: [
          'Alerts know only what has reached the server, so a client’s phone may not have sent everything yet. The thresholds under “$t(settings.sidebar.alert-rules)” are for notifications; those of the dashboards are fixed.',
          'Hinweise kennen nur, was den Server erreicht hat; vielleicht hat das Handy des Klienten noch nicht alles gesendet. Die Schwellen unter „$t(settings.sidebar.alert-rules)“ gelten für Benachrichtigungen; die der Dashboards sind fest.',
        ],
      },
      changeEmail: {
        q: ['How do I change my e-mail address?', 'Wie ändere ich meine E-Mail-Adresse?'],
        searched: ['mail, login, profile', 'ändern, Mailadresse, Anmeldung, Login'],
        a: [
          'Open “$t(desktopNav.compact.settings)”, then “$t(settings.sidebar.profile)”, change “$t(settings.profile.email)” and press “$t(settings.profile.save)”.',
          'Öffne „$t(desktopNav.compact.settings)“, dann „$t(settings.sidebar.profile)“, ändere „$t(settings.profile.email)“ und drücke „$t(settings.profile.save)“.',
        ],
      },
      exportData: {
        q: ['How do I export contract data?', 'Wie exportiere ich Vertragsdaten?'],
        searched: ['CSV, download, spreadsheet', 'exportieren, Export, herunterladen, Tabelle'],
        a: [
          'Owners and managers find “$t(analytics.contractSection.downloadCsv)” under “$t(desktopNav.compact.overview)”, in “$t(analytics.contractSection.title)”.',
          'Inhaber und Manager finden „$t(analytics.contractSection.downloadCsv)“ unter „$t(desktopNav.compact.overview)“ bei „$t(analytics.contractSection.title)“.',
        ],
      },
    },
    contact: {
      title: ['Write to us', 'Schreib uns'],
      hint: [
        'Opens your mail program with a message to {{address}}.',
        'Öffnet dein Mailprogramm mit einer Nachricht an {{address}}.',
      ],
      topic: ['Topic', 'Thema'],
      subject: ['Subject', 'Betreff'],
      message: ['Message', 'Nachricht'],
      send: ['Open in mail program', 'Im Mailprogramm öffnen'],
      defaultSubject: ['Support request: {{topic}}', 'Supportanfrage: {{topic}}'],
      topics: {
        bug: ['Something is broken', 'Etwas funktioniert nicht'],
        feature: ['Feature request', 'Funktionswunsch'],
        billing: ['Billing', 'Abrechnung'],
        data: ['Data and privacy', 'Daten und Datenschutz'],
        other: ['Something else', 'Etwas anderes'],
      },
      body: {
        userId: ['User ID: {{id}}', 'Nutzer-ID: {{id}}'],
        topic: ['Topic: {{topic}}', 'Thema: {{topic}}'],
        sentFrom: ['Sent from {{app}} for the desktop', 'Gesendet aus {{app}} für den Desktop'],
      },
    },
  },
} satisfies Words;
