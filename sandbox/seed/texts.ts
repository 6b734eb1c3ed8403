// Texts of a company that builds, sells and services conveyors. Words in braces are replaced at random.
import type { Random } from './random.ts'

const lists: Record<string, string[]> = {
  maschine: [
    'Förderband FB 400',
    'Rollenbahn RB 12',
    'Hubtisch HT 2000',
    'Schaltschrank SK 8',
    'Kreiselpumpe KP 65',
    'Palettierer PL 3',
    'Etikettierer ET 20',
    'Kettenförderer KF 9',
    'Hydraulikaggregat HA 55',
    'Sortieranlage SA 4',
  ],
  teil: [
    'Antriebstrommel',
    'Lichtschranke',
    'Frequenzumrichter',
    'Kupplung',
    'Gurt',
    'Steuerkarte',
    'Dichtungssatz',
    'Umlenkrolle',
    'Not-Halt-Taster',
    'Getriebemotor',
  ],
  ort: ['Halle 2', 'Halle 4', 'Versand', 'Wareneingang', 'Linie 1', 'Linie 3', 'Außenlager', 'Technikum'],
  tag: ['Montag', 'Dienstag', 'Mittwoch', 'Donnerstag', 'Freitag'],
  zahl: ['zwei', 'drei', 'vier', 'sechs', 'acht', 'zwölf'],
  woche: ['KW 9', 'KW 14', 'KW 22', 'KW 27', 'KW 36', 'KW 41', 'KW 48'],
  betrag: ['3.400 €', '7.850 €', '12.600 €', '28.000 €', '64.500 €', '118.000 €'],
  leute: ['Frau Köhler', 'Herr Özdemir', 'Frau Jänicke', 'Herr Großmann', 'Frau Wißmann', 'Herr Niggemeier'],
}

/** "Die {teil} klemmt" → "Die Kupplung klemmt" */
export const vary = (r: Random, text: string) => text.replace(/\{(\w+)\}/g, (_, name: string) => r.pick(lists[name]!))

/** Parses one entry per line: a title, then sentences separated by bars. */
const entries = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => {
      const [title = '', ...sentences] = line.split('|').map((part) => part.trim())
      return { title, sentences }
    })
type Entry = ReturnType<typeof entries>[number]

/** Selects an entry and returns its title and its sentences as rich text. */
export function write(r: Random, from: Entry[]) {
  const { title, sentences } = r.pick(from)
  const [first = '', ...more] = sentences.map((sentence) => vary(r, sentence))
  const list = more.length > 1 ? `<ul>${more.map((sentence) => `<li>${sentence}</li>`).join('')}</ul>` : ''
  const rest = more.length === 1 ? `<p>${more[0]}</p>` : list
  return {
    title: vary(r, title).replace(/<[^>]+>/g, ''),
    html: `<p>${first}</p>${rest}`,
    text: [first, ...more].join('\r\n').replace(/<[^>]+>/g, ''),
  }
}

export const notes = entries(`
Jahresgespräch mit dem Einkauf | Der Kunde plant {zahl} weitere Maschinen vom Typ <b>{maschine}</b>. | Preise bleiben bis Jahresende fest. | Offen: Rahmenvertrag an die Geschäftsführung schicken.
Besuch vor Ort: {maschine} | Die Anlage in {ort} läuft seit der Inbetriebnahme ohne Störung. | Das Bedienpersonal wünscht eine zweite Schulung.
Messegespräch, Interesse an {maschine} | Kam über eine Empfehlung an unseren Stand. | Angebot bis {woche} zugesagt. | Budget etwa {betrag}.
Wettbewerb bietet {maschine} günstiger an | Abstand rund 8 %, dafür längere Lieferzeit. | Wir bleiben beim Preis und legen die Montage dazu.
Ergebnis der Projektbesprechung | Der Aufstellort wechselt in {ort}. | Die Statik prüft der Architekt bis {tag}. | Liefertermin bleibt {woche}.
Neuer Ansprechpartner im Einkauf | {leute} übernimmt ab dem nächsten Ersten. | Bitte in der Kundenakte und im Verteiler ändern.
Reklamation {teil}: Einigung | Wir liefern kostenlos Ersatz, der Kunde trägt die Montage. | Gutschrift ist nicht nötig.
Zahlungsverhalten besprochen | Die Buchhaltung des Kunden hat auf ein neues System umgestellt, daher die späten Zahlungen. | Ab sofort wieder 14 Tage mit 2 % Skonto.
Wunschliste für die nächste Ausbaustufe | Anbindung an das Lagerprogramm. | Zweite Übergabestelle in {ort}. | Leisere Antriebe für die Nachtschicht.
Lieferant kündigt Preiserhöhung an | Ab {woche} steigen die Preise für {teil} um 4,5 %. | Bestand vorher auffüllen.
Abnahmeprotokoll {maschine} durchgesprochen | Drei Restpunkte, alle ohne Einfluss auf den Betrieb. | Nachbesserung am {tag}.
Energieverbrauch gemessen | {maschine}: 3,2 kW im Mittel, 0,4 kW im Leerlauf. | Förderantrag ist damit möglich.
Telefonat mit dem Außendienst | {leute} meldet gute Stimmung beim Kunden. | Nachfassen zum Angebot über {betrag} in {woche}.
Schulung in {ort} | Sieben Teilnehmer, alle haben den Nachweis erhalten. | Unterlagen liegen beim Projekt.
`)

export const calls = entries(`
Rückruf erbeten wegen {maschine} | {leute} möchte den Termin verschieben. | Am besten vormittags erreichbar.
Lieferstatus {teil} | Ware ist heute raus, Sendungsnummer per E-Mail geschickt.
Störung {maschine} in {ort} | Band bleibt nach etwa zehn Minuten stehen. | Fernwartung ist freigeschaltet. | Ticket angelegt.
Frage zur Rechnung | Die Bestellnummer fehlt auf der Rechnung. | Buchhaltung schickt eine neue.
Angebot {maschine} telefonisch erläutert | Kunde vergleicht noch mit einem zweiten Anbieter. | Entscheidung bis {woche}.
Terminabsprache Wartung | {tag} um 7:30 Uhr, Anmeldung an Pforte 2.
Bewerbung als Lieferant für {teil} | Unterlagen kommen per Post.
Beschwerde über die Wartezeit | Kunde wartet seit {tag} auf einen Techniker. | Entschuldigt, Techniker kommt morgen früh.
Nachbestellung {teil} | {zahl} Stück, Versand an das Außenlager.
Adresse hat sich geändert | Neue Anlieferung über Tor 5, werktags bis 14 Uhr.
Nicht erreicht, Nachricht hinterlassen | Zweiter Versuch am {tag}.
`)

export const tasks = entries(`
Angebot {maschine} nachfassen | Das Angebot läuft in {woche} ab. | Kunde wollte sich bis {tag} melden.
Rückruf {leute} | Es geht um die Lieferzeit für {teil}.
Unterlagen für {maschine} schicken | Datenblatt, Maßzeichnung und Konformitätserklärung.
Termin für die Wartung abstimmen | Die Anlage muss {zahl} Stunden stehen. | Vorschlag: {tag} früh.
Eingangsrechnung prüfen | Menge der {teil} stimmt nicht mit dem Lieferschein überein.
Muster bestellen: {teil} | Für den Versuch in {ort}.
Wartungsvertrag verlängern | Läuft zum Quartalsende aus, bisher {betrag} im Jahr.
Reklamation klären: {teil} | Der Lieferant will Fotos sehen.
Montageteam einteilen | {zahl} Tage in {ort}, Hebebühne reservieren.
Projektplan aktualisieren | Liefertermin der {teil} hat sich auf {woche} verschoben.
Schulung vorbereiten | {zahl} Teilnehmer, Unterlagen drucken.
Skonto nutzen und zahlen | Frist endet am {tag}.
Ersatzteilliste {maschine} ergänzen | Die neue {teil} fehlt noch.
Besuchsbericht schreiben |
`)

export const tickets = entries(`
{maschine} steht still | Seit heute früh läuft die Anlage in {ort} nicht mehr an. | Auf der Anzeige steht <b>Fehler 27</b>. | Die Produktion ruht, bitte sofort zurückrufen. | {teil} getauscht, Anlage läuft wieder.
{teil} macht Geräusche | Ab etwa halber Geschwindigkeit ist ein Schleifen zu hören. | Die Anlage kann vorerst weiterlaufen. | Lager geschmiert und neu ausgerichtet.
Etiketten werden schief aufgebracht | Nach dem Rollenwechsel sitzen die Etiketten 4 mm zu tief. | Sensor neu eingemessen.
Kein Zugriff auf die Fernwartung | Das Kennwort wird nicht angenommen. | Neues Kennwort vergeben und geprüft.
Ersatzteil gesucht: {teil} | Die Teilenummer auf dem Schild ist nicht mehr lesbar. | Passendes Teil bestimmt, Angebot verschickt.
Not-Halt löst ohne Grund aus | Etwa dreimal je Schicht, immer in {ort}. | Kabel am Taster war gequetscht, erneuert.
Software {maschine} aktualisieren | Der Kunde möchte die neue Auswertung nutzen. | Stand 4.2 eingespielt, Sicherung liegt beim Projekt.
Öl unter dem Aggregat | {maschine} verliert etwa einen halben Liter am Tag. | Dichtungssatz gewechselt.
Frage zur Bedienung | Wie lässt sich die Geschwindigkeit für die Nachtschicht begrenzen? | Telefonisch erklärt, Kurzanleitung geschickt.
Rechnung passt nicht zum Auftrag | Es wurden {zahl} Stück berechnet, geliefert wurde eines weniger. | Gutschrift erstellt.
Band läuft aus der Spur | {maschine} in {ort}, nach jedem Neustart. | Umlenkrolle justiert, Gurt nachgespannt.
Messwerte fehlen in der Auswertung | Seit {tag} kommen keine Daten mehr an. | Netzwerkdose war abgeklemmt.
`)

export const mails = entries(`
Ihre Anfrage zu {maschine} | vielen Dank für Ihr Interesse. Im Anhang finden Sie unser Angebot über <b>{betrag}</b>. | Die Lieferzeit beträgt derzeit {zahl} Wochen. | An den Preis halten wir uns 30 Tage gebunden.
Auftragsbestätigung {maschine} | wir bestätigen Ihre Bestellung und liefern in {woche}.
Terminvorschlag Wartung | unser Techniker könnte am {tag} ab 7:30 Uhr bei Ihnen sein. | Passt Ihnen das?
Rechnung zu Ihrer Lieferung | anbei erhalten Sie die Rechnung als PDF. | Bitte geben Sie bei der Zahlung die Rechnungsnummer an.
Zeichnung {maschine} zur Freigabe | bitte prüfen Sie die Maße in {ort} und geben Sie die Zeichnung bis {tag} frei.
Rückfrage zur Lieferung {teil} | uns fehlen noch {zahl} Stück. | Wann können wir damit rechnen?
Protokoll der Besprechung | wie besprochen das Protokoll. | Liefertermin {woche}. | Aufstellort {ort}. | Zuständig: {leute}.
Neue Ansprechpartnerin in unserem Haus | ab dem kommenden Monat betreut Sie {leute}.
Störungsmeldung {maschine} | die Anlage in {ort} ist heute früh ausgefallen. | Bitte rufen Sie uns umgehend zurück.
`)
