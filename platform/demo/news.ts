/*
 * Produces the news shown to doctors from fixed Romanian texts, adding an id, a date and an app
 * version to each. Dates are counted back from the supplied Times, so the list keeps the same
 * spacing whenever it is built. The position of a text decides both its age and its version, which
 * means that moving an item also changes those values.
 */
import type { DoctorsNewsItem } from '../../model/records/doctors-news-item';
import { demoId, Times } from './demo-values';

/**
 * Keep the newest item first, because age grows with the position. Titles must differ, since the
 * id is built from the title. An item may set a field that demoNews also fills in, as the holiday
 * draft does with isPublic.
 */
const items: Omit<DoctorsNewsItem, '_id'>[] = [
  {
    title: 'Profilul tău de LinkedIn',
    meta: 'Avem nevoie de acordul tău',
    content:
      '<p>Vrem să adăugăm în profilul fiecărui doctor linkul către LinkedIn. Ești de acord să îl căutăm noi?</p><div><div class="ui primary button linkedin-consent yes">Da, sunt de acord</div><div class="ui button linkedin-consent no">Nu, mulțumesc</div></div>',
  },
  {
    title: 'Răspunsuri cu fotografii',
    meta: 'Cerute de mulți dintre voi',
    content: '<p>Poți atașa până la <b>șase fișiere</b> unui răspuns: fotografii sau documente PDF.</p>',
  },
  {
    title: 'Program de sărbători (ciornă)',
    meta: 'Vizibilă numai administratorilor',
    content: '<p>De completat.</p>',
    isPublic: false,
  },
  {
    title: 'Consultațiile video au un program propriu',
    meta: 'Tu alegi zilele și orele',
    content:
      '<p>În „Consultații video” alegi ferestrele în care vrei să fii disponibil. Pacienții văd numai intervalele libere, de câte 30 de minute.</p>',
  },
  {
    title: 'A doua opinie',
    meta: 'O întrebare, doi doctori',
    content: '<p>Pacienții pot trimite aceeași întrebare, cu aceleași fișiere, și altui doctor.</p>',
  },
  {
    title: 'Clarificările sunt gratuite',
    meta: 'Pentru răspunsuri mai bune',
    content:
      '<p>Dacă îți lipsesc detalii, cere-le. Pacientul răspunde o dată, fără să plătească din nou.</p>',
  },
  {
    title: 'Ce apreciază pacienții',
    meta: 'Din 1.000 de testimoniale',
    content:
      '<ul><li>un răspuns în aceeași zi;</li><li>cuvinte simple;</li><li>pași clari pentru zilele următoare.</li></ul>',
  },
  {
    title: 'Interpretare de analize',
    meta: 'Alege ce vrei să interpretezi',
    content: '<p>În profil, la „Interpretare analize”, bifezi investigațiile pe care le interpretezi.</p>',
  },
  {
    title: 'Cabinetul tău virtual',
    meta: 'Prețurile tale, pacienții tăi',
    content: '<p>Conversațiile din cabinetul virtual rămân deschise: nu expiră după 14 zile.</p>',
  },
  {
    title: 'Coduri de reducere',
    meta: 'Pentru cabinetul virtual',
    content: '<p>Creează coduri de la 20% la 100% și trimite-le pacienților pe care îi urmărești.</p>',
  },
  {
    title: 'Documente care expiră',
    meta: 'Te anunțăm din timp',
    content: '<p>Cu 20 de zile înainte ca un document să expire îl vezi marcat în „Documente”.</p>',
  },
  {
    title: 'Notificări prin SMS',
    meta: 'Opționale',
    content: '<p>Le pornești și le oprești din „Preferințe notificări”.</p>',
  },
  {
    title: 'Bine ai venit!',
    meta: 'Primii pași',
    content:
      '<p>Completează-ți profilul și încarcă documentele. După activare, răspunde cu „Da” la „Vrei să primești întrebări?” din profil.</p>',
  },
];

/**
 * Each step down the list goes back nine days and three versions: the first item is 2 days old at
 * 1.9.171, the third 20 days old at 1.9.165. The item is spread last so that its own fields win
 * over these defaults; with the spread first, the draft would turn public.
 */
export const demoNews = ({ daysAgo }: Times): DoctorsNewsItem[] =>
  items.map((item, index) => ({
    _id: demoId(`news ${item.title}`),
    isPublic: true,
    appVersion: `1.9.${171 - 3 * index}`,
    createdAt: daysAgo(2 + index * 9),
    ...item,
  }));
