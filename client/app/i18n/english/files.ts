/**
 * Translates the texts for attaching, viewing and downloading files, along with the reasons for
 * turning a file or an explanation down. Several entries are pieces of one sentence: 'You have
 * attached a file of the type', then a type, then 'but at the moment we only support', then 'the
 * types PNG, JPEG or PDF'. Read a changed piece together with its neighbours, in both languages.
 * Keys keep the spelling they have, with or without diacritics, since correcting one here alone
 * would part it from the text that is looked up. Two Romanian keys share 'The upload has failed',
 * so English can't be mapped back to Romanian.
 */
export const files = {
  'A aparut o eroare la incarcarea documentelor specifice imagisticii!':
    'An error occurred while loading the imaging files!',
  'Adaugă imagine': 'Add Image',
  'Browser-ul dumneavoastră nu suportă clipuri video.': 'Your browser does not support video clips.',
  'Decupează imaginea cu săgețile': 'Crop the picture with the arrow keys',
  'Descarcă documentul ca să îl tipărești.': 'Download the document to print it.',
  'Documentul nu a putut fi afișat. Încearcă să îl descarci.':
    'The document could not be shown. Try downloading it.',
  'Fișiere atașate': 'Attached files',
  'Imagini atașate': 'Attached images',
  'Imaginea nu poate fi citită. Te rugăm să alegi o poză JPEG sau PNG.':
    'The picture cannot be read. Please choose a JPEG or PNG photo.',
  'Imagistică atașată': 'Attached imaging',
  'Încărcarea a eșuat': 'The upload has failed',
  'Link fișiere': 'Link to the files',
  'Link imagistică': 'Link to the imaging',
  'Mărește imaginea cu 2 degete': 'Zoom the image with 2 fingers',
  'Modifică poza de profil': 'Change your profile picture',
  'pentru a raporta problema!': 'to report the problem!',
  'Rapoarte medicale atașate': 'Attached medical reports',
  'Segmente de analizat': 'Segments to analyse',
  'Unele fișiere atașate nu au ajuns la noi sau nu mai există. Te rugăm să le încarci din nou.':
    'Some attached files have not reached us or are gone. Please upload them again.',
  'Va rugam contactati': 'Please contact',
  'Videoclip atașat': 'Attached video',
  'A apărut o eroare la încărcarea fișierului.': 'The file could not be uploaded.',
  'Ați atașat un fișier de tipul': 'You have attached a file of the type',
  'Ați atașat un fișier mai mare de limita maximă de': 'You have attached a file larger than the limit of',
  'dar momentan suportăm doar': 'but at the moment we only support',
  'Eroare la încărcarea fișierului': 'The upload has failed',
  'Fișierul atașat este prea mare': 'The attached file is too large',
  'Tipul fișierului atașat nu este suportat!': 'This type of file is not supported!',
  'Nu puteți include linkuri în cadrul explicației. Dacă doriți să încărcați imagini cu problema medicală, vă rugăm să folosiți opțiunea "Adaugă imagini", iar dacă doriți ca medicul să interpreteze una sau mai multe analize medicale, folosiți opțiunea "Adaugă analize".':
    'You cannot include links in the explanation. To upload images of the medical problem, please use the option "Add images", and to have the doctor interpret medical tests, use the option "Add medical tests".',
  'Nu puteți include adrese de email în cadrul explicației.':
    'You cannot include e-mail addresses in the explanation.',
  'Nu puteți include linkuri în cadrul explicației.': 'You cannot include links in the explanation.',
  'Nu puteți include numere de telefon în cadrul explicației.':
    'You cannot include phone numbers in the explanation.',
  'Ați atașat un videoclip de tipul': 'You have attached a video of the type',
  'vidoclipuri de tipul MP4 sau MOV': 'videos of the types MP4 or MOV',
  'tipurile PNG, JPEG, sau PDF': 'the types PNG, JPEG or PDF',
  'Documentul este protejat cu parolă!': 'The document is locked with a password!',
  'Cine îl primește nu îl poate deschide. Salvează-l fără parolă sau trimite poze ale paginilor.':
    'Whoever receives it cannot open it. Save it without a password, or send photos of its pages.',
  'Videoclipul nu poate fi redat în acest browser.': 'This browser cannot play the video.',
  'Se poate să nu îl vadă nici cine îl primește. Dacă poți, filmează din nou cu formatul „Cel mai compatibil”.':
    'Whoever receives it may not see it either. If you can, film again in the format “Most compatible”.',
  'Descarcă videoclipul': 'Download the video',
  videoclip: 'video',
  'Fișierul nu poate fi citit!': 'The file cannot be read!',
  'Fișierul pare gol sau deteriorat. Verifică dacă este cel potrivit.':
    'The file seems empty or damaged. Check that it is the right one.',
};
