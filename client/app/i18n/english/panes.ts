/**
 * Explains in English how to ask a question, have tests interpreted or book a consultation, and
 * what it costs. Much of it is sentence pieces that must fit once joined. With 7 as the number,
 * 'The conversation closes' + 7 + 'days after the last question.' works because "after" sits in
 * the last piece, while 'The conversation with the doctor closes after' + 7 + 'days.' carries it
 * in the first. Likewise 'and see' + 'the profile' + 'of each' needs the singular, though
 * 'profilele' is plural. Short keys such as 'Text' ('Written') and 'pentru' ('for') apply across
 * the whole map. The opening hours add 'Romanian time' in English.
 */
export const panes = {
  '(cel mai rapid)': '(the fastest)',
  '(Telefon sau Zoom)': '(phone or Zoom)',
  acestora: 'of each',
  'aceasta se trimite doctorilor și vei primi un răspuns text de la primul disponibil':
    'it is sent to the doctors, and you get a written answer from the first one available',
  'aceasta se trimite doctorului și vei primi un răspuns text':
    'it is sent to the doctor, and you get a written answer',
  'aceasta, împreună cu analizele atașate, se trimit doctorului și vei primi un răspuns text.':
    'it is sent to the doctor along with the attached test results, and you get a written answer.',
  'Acestea pot fi adresate direct doctorilor folosind butonul albastru "Scrie întrebare".':
    'You can put these to the doctors directly with the blue button "Write question".',
  'Acestea pot fi adresate direct doctorilor folosind butonul albastru "Scrie întrebare" din profilele acestora.':
    'You can put these to the doctors directly with the blue button "Write question" on their profiles.',
  'Alege dintre o conversație de tip text sau o consultație video și completează detaliile':
    'Choose between a written conversation and a video consultation, and fill in the details',
  'Alege un doctor': 'Choose a doctor',
  'Alte opțiuni': 'Other options',
  'Prețurile includ întrebarea, care se plătește o singură dată pentru mai multe analize.':
    'The prices include the question, which is paid only once for several tests.',
  'Alternativ, dacă dorești o consultație voce/video (telefon sau video cu Zoom) folosește butonul "Consult voce/video".':
    'If you would rather have a voice/video consultation (by phone or Zoom), use the button "Voice/video consultation".',
  'Apasă butonul "Interpretează analize" de mai sus și urmează pașii.':
    'Press the button "Interpret tests" above and follow the steps.',
  'Apasă pe butonul "Scrie întrebare" și': 'Press the button "Write question" and',
  'Asistență clienți': 'Customer support',
  'Atașează analiza': 'Attach the test',
  'Atașează fișierele cu analiza medicală': 'Attach the files with your medical test',
  'care îți permit să extinzi lungimea întrebării, să atașezi imagini, și să ai prioritate în coada de întrebări.':
    'that let you write a longer question, attach images and have priority in the queue of questions.',
  'Consult text': 'Written consultation',
  'Consult video': 'Video consultation',
  'Consultație voce/video': 'Voice/video consultation',
  'Control text': 'Written follow-up',
  'Control video': 'Video follow-up',
  'Conversația cu doctorul se închide după': 'The conversation with the doctor closes after',
  'Conversația se închide după': 'The conversation closes',
  'Cum poți să obții o interpretare de analize': 'How can you get your tests interpreted',
  'Cum poți să obții un răspuns rapid': 'How can you get a quick answer',
  'Cum se alege doctorul': 'How is the doctor chosen',
  'Dacă ai ales consultație voce/video, vei plăti consultația care se va efectua în slotul orar ales de tine.':
    'If you have chosen a voice/video consultation, you pay for the consultation, which takes place at the time you picked.',
  'Dacă ai orice fel de probleme cu aplicația te rugăm să contactezi echipa de asistență clienți.':
    'If you have any kind of problem with the app, please contact the customer support team.',
  'Dacă dorești un răspuns cât mai rapid, selectează această opțiune.':
    'If you would like an answer as soon as possible, choose this option.',
  'dacă nu ești sigur de ce specialitate ai nevoie.': 'if you are not sure which specialty you need.',
  'Dacă nu ești sigur ce specialitate sau doctor să alegi pentru întrebarea ta, selectează această opțiune.':
    'If you are not sure which specialty or doctor to choose for your question, choose this option.',
  'de la': 'from',
  'Descrie contextul medical și include orice întrebări ai despre analiză':
    'Describe the medical background, with any questions you have about the test',
  'detaliile date vor fi transmise către doctor.': 'the details are sent to the doctor.',
  'din profilul doctorului.': "on the doctor's profile.",
  'Doi pași simpli': 'Two simple steps',
  'Extra opțiuni': 'Extra options',
  'finalizat plata': 'paid',
  'Folosește butonul "Interpretează analize" pentru acest lucru.':
    'Use the button "Interpret tests" for that.',
  'Folosește opțiunea': 'Use the option',
  'Interpretează analize': 'Interpret tests',
  'Kelvora îți va trimite analizele către doctorul potrivit.':
    'Kelvora will send your test results to the right doctor.',
  'Kelvora îți va trimite întrebarea către doctorul potrivit.':
    'Kelvora will send your question to the right doctor.',
  'Kelvora îți va trimite întrebarea către mai mulți doctori din această specialitate și vei primi răspuns de la primul disponibil.':
    'Kelvora will send your question to several doctors of this specialty, and the first one available will answer.',
  'Mesaje scrise': 'Written messages',
  'Odată ce ai': 'Once you have',
  'Odată ce ai ales doctorul, apeși pe butonul "Scrie întrebare" din profilul acestuia și':
    'Once you have chosen the doctor, press the button "Write question" on their profile and',
  pentru: 'for',
  'Pentru întrebări legate de sănatate, folosește butonul albastru':
    'For questions about your health, use the blue button',
  'Pentru probleme tehnice în folosirea aplicației, scrie-ne la adresa':
    'For technical problems with the app, write to us at',
  Plătește: 'Pay',
  'Plătește și obține un răspuns': 'Pay and get an answer',
  'plătit întrebarea': 'paid for the question',
  'Poți să alegi extra opțiuni': 'You can choose extra options',
  'Poți să cauți doctorii după': 'You can look for doctors by',
  'Prima întrebare': 'First question',
  profilele: 'the profile',
  'program extins': 'extended hours',
  'program luni-vineri 11:00-16:00': 'Monday to Friday, 11:00-16:00, Romanian time',
  'Scrie întrebarea': 'Write the question',
  'scrie întrebarea medicală': 'write your medical question',
  'Scrie întrebarea sau programează o consultație video': 'Write the question or book a video consultation',
  'Scrie o întrebare': 'Write question',
  'scrii întrebarea medicală': 'write your medical question',
  'specialitatea medicală': 'medical specialty',
  Tarif: 'Pricing',
  Tarife: 'Pricing',
  'Te ajutăm să ajungi la specialitatea de care ai nevoie': 'We help you reach the specialty you need',
  'Te ajutăm să trimiți analizele către medicul potrivit':
    'We help you send your test results to the right doctor',
  'Te rugăm să NU trimiți întrebări sau informații medicale către echipa de asistență clienți.':
    'Please do NOT send medical questions or information to the customer support team.',
  Text: 'Written',
  'Timp de răspuns (text)': 'Response time (written)',
  'Trei pași simpli': 'Three simple steps',
  'Momentan, această specialitate nu are un prim doctor disponibil. Alege un doctor din listă.':
    'For now, this specialty has no first available doctor. Choose a doctor from the list.',
  'Vei primi un răspuns de la primul doctor disponibil':
    'You will get an answer from the first doctor available',
  'Vei primi un răspuns în cazul consultului de tip text sau vei putea intra în consultația video la ora programată în cazul în care ai ales acest tip de consult.':
    'You get an answer if you chose a written consultation, or can join the video consultation at the booked time if you chose that.',
  'Voce/video': 'Voice/video',
  'zile de la ultima întrebare.': 'days after the last question.',
  'zile.': 'days.',
  'Întrebare suplimentară': 'Follow-up question',
  'și să vezi': 'and see',
};
