/**
 * Maps Romanian text to English for requesting a consultation: choosing its kind, proposing times,
 * giving a phone number and checking the summary. Keys are case-sensitive, so 'Telefonică' and
 * 'telefonică' are separate entries, as are 'Video' and 'video', and both forms are needed for
 * labels and for running text. The message about Romanian numbers quotes the “Video” choice, so it
 * has to change together with that label. Numbers inside a sentence, such as the 5 recommended
 * times, are plain text and follow no setting. 'Poți adăuga intervale de' ends open, so its
 * English must also allow something to follow.
 */
export const consultations = {
  'Adaugă interval de timp': 'Add a time',
  'Alege data, ora și minutul.': 'Choose the date, the hour and the minute.',
  'Alege o oră care nu a trecut încă.': "Choose a time that hasn't passed yet.",
  'Alege tipul de consultație': 'Choose the kind of consultation',
  'Cerere de consultație': 'Consultation request',
  'Date de programare propuse doctorului': 'Times proposed to the doctor',
  'Doctorul are nevoie de numărul tău de telefon pentru apelul telefonic':
    'The doctor needs your phone number for the call',
  'Doctorul nu mai oferă consultații telefonice sau video.':
    'The doctor no longer offers phone or video consultations.',
  'Doctorul nu mai oferă tipul de consultație ales. Alege altul pentru a continua.':
    'The doctor no longer offers the chosen kind of consultation. Choose another one to go on.',
  'Doctorul va încerca să țină cont de intervalele de timp propuse, însă acest lucru nu poate fi garantat':
    'The doctor will try to respect the proposed times, but this cannot be guaranteed',
  Intervalul: 'Time',
  'Interval de timp propus de către pacient': 'Time proposed by the patient',
  'la tine': 'your time',
  'Limita de intervale de timp pe care le poți propune a fost atinsă':
    'You have reached the number of times that you can propose',
  'Doctorul poate suna doar numere din România, ca 0712 345 678. Pentru alte numere, alege „Video”.':
    'The doctor can only ring Romanian numbers, like 0712 345 678. For other numbers, choose “Video”.',
  'Număr de telefon invalid': 'The phone number is not valid',
  'Poți adăuga intervale de': 'You can add times of',
  'Propune doctorului câteva intervale de timp în care ai fi disponibil pentru consultație':
    'Propose to the doctor some times when you would be available for the consultation',
  'Până se rezolvă problema cu sistemul voce/video aveți la dispoziție varianta cu întrebare text.':
    'Until the voice/video system works again, you can ask a written question.',
  'Recomandăm să adaugi minim 5 intervale care să acopere mai multe zile și mai multe perioade din zi (dimineața/prânz/seara).':
    'We recommend at least 5 times, on several days and at several times of the day (morning/noon/evening).',
  'Scopul consultației': 'Purpose of the consultation',
  'Sumar cerere de consultație': 'Summary of the consultation request',
  Telefonică: 'By phone',
  'Tip consultație': 'Kind of consultation',
  'Trebuie să propui doctorului cel puțin un interval de timp':
    'You need to propose at least one time to the doctor',
  'Ulterior, doctorul va reveni cât mai repede către tine cu o listă finală de intervale de timp din care poți alege când va avea loc consultația':
    'The doctor will then come back to you as soon as possible with a final list of times, from which you choose when the consultation takes place',
  Video: 'Video',
  dată: 'date',
  minut: 'minute',
  oră: 'hour',
  telefonică: 'by phone',
  video: 'video',
};
