export const conversation = {
  '15 lei': '15 lei',
  'A apărut o eroare la programarea consultației video. Echipa de suport a fost contactată, în cazul în care problema nu este remediată va rugăm să contactați echipa de suport la':
    'Something went wrong while your video consultation was being scheduled. Our support team knows about it; if the problem persists, please write to',
  'A apărut o eroare tehnică neprevăzută. Vă rugăm să reveniți mai târziu':
    'An unexpected technical error has occurred. Please come back later',
  'Adaugă încă o imagine': 'Add another image',
  'Ai atins limita de caractere pentru acest tip de intrebare!':
    'You have reached the character limit for this type of question!',
  'Ai atins limita maximă de': 'You have reached the limit of',
  'Ai copiat linkul cu succes.': 'The link has been copied.',
  'Ai o problemă cu Kelvora?': 'Do you have a problem with Kelvora?',
  'Ai solicitat clarificări': 'You have asked for clarifications',
  'Ajutor / asistență clienți': 'Help / customer support',
  'Alte informații importante': 'Other important information',
  'Alătură-te Consultației Video': 'Join the video consultation',
  Anonim: 'Anonymous',
  'Apel video în browser': 'Video call in the browser',
  'Asistență clienți': 'Customer support',
  'Beneficiază de preț redus': 'Benefit from a reduced price',
  'Butonul se va activa la ora stabilită': 'The button will work at the agreed time',
  'Cardul tău a fost procesat cu succes, iar cererea ta de consultație a fost trimisă. Te vom anunța pe e-mail imediat ce primești un răspuns.':
    'Your card has been processed and your consultation request has been sent. We will e-mail you as soon as you have an answer.',
  'Cardul tău a fost procesat cu succes, iar întrebarea ta a fost trimisă. Te vom anunța pe e-mail imediat ce primești un răspuns.':
    'Your card has been processed and your question has been sent. We will e-mail you as soon as you have an answer.',
  'Cardul tău nu a fost procesat': 'Your card has not been processed',
  'Caută doctor / specialitate': 'Search for a doctor / specialty',
  'Cere a doua opinie': 'Ask for a second opinion',
  Clarificare: 'Clarification',
  'Clarificarea a fost transmisă!': 'The clarification has been sent!',
  'Cod ref.': 'Ref. code',
  'Confirmă consultația': 'Confirm the consultation',
  'Consultația a fost confirmată de către pacient': 'The patient has confirmed the consultation',
  'Consultația nu a putut fi confirmată. Te rugăm să încerci din nou. Dacă eroarea persistă, scrie-ne la':
    'The consultation could not be confirmed. Please try again. If the error persists, write to',
  'Consultația ta a fost confirmată': 'Your consultation is confirmed',
  'Consultația video nu a putut fi creată!': 'The video consultation could not be created!',
  'Contactează asistență clienți': 'Contact customer support',
  'Conversația a expirat dar o poți redeschide la tariful standard pentru prima întrebare.':
    'The conversation has expired, but you can reopen it at the standard price of a first question.',
  'Conversația nu mai este valabilă': 'The conversation is no longer available',
  'Conversația va expira în ': 'The conversation will expire in ',
  Cu: ' ',
  'Dacă dorești încă o opinie pentru această întrebare folosește această opțiune pentru a primi încă un răspuns de la alt doctor. Ai posibilitatea să editezi întrebarea înainte să o trimiți.':
    'If you would like another opinion on this question, you can have a further answer from another doctor. You can edit the question before you send it.',
  'Dacă problema persistă, te rugăm ne contactezi la': 'If the problem persists, please write to',
  'Dacă întâmpini probleme tehnice contactează-ne la': 'If you run into technical problems, write to',
  Data: 'Date',
  'Data și ora programării': 'Date and time of the appointment',
  'Date de programare propuse de către pacient': 'Times proposed by the patient',
  'Date de programare propuse de tine': 'Times proposed by you',
  Dată: 'Date',
  Descriere: 'Description',
  'Detalii consultație video': 'About the video consultation',
  'Dezasignează pe': 'Remove',
  'Din păcate, doctorul este momentan inactiv. Însă poți adresa oricând întrebarea unui alt doctor.':
    'Unfortunately, the doctor is not available at the moment. But you can always ask another doctor.',
  Doctor: 'Doctor',
  'Doctorul te va suna cu număr ascuns la numărul de telefon specificat mai sus, la data și ora stabilite':
    'The doctor will call the phone number above from a hidden number, on the agreed date and time',
  'Dorești să continui discuția cu': 'Would you like to go on talking to',
  Durată: 'Duration',
  Editează: 'Edit',
  'Exemplu: Durere de cap constantă': 'Example: Constant headache',
  'Explică problema pe scurt': 'Explain the problem in short',
  'Explică problema în detaliu': 'Explain the problem in detail',
  Factură: 'Invoice',
  'Include cât mai multe detalii și urmează instrucțiunile de mai sus ...':
    'Include as many details as you can and follow the instructions above ...',
  'Intervalul orar': 'Time',
  "Intervalul orar nu mai este disponibil. Vă rugăm să alegeți alt interval orar apăsând butonul 'Editează' de mai jos.":
    "This time is no longer available. Please choose another one with the 'Edit' button below.",
  'Intervalul orar nu mai este disponibil. Vă rugăm să alegeți alt interval orar.':
    'This time is no longer available. Please choose another one.',
  'Link pe care vei intra pentru consultație': 'The link to your consultation',
  'Modifică răspuns': 'Edit the answer',
  'Modifică scrisoare medicală': 'Edit the medical letter',
  'Momentan nu putem să procesăm plati': 'We cannot process payments at the moment',
  'Ne cerem scuze pentru inconveniența creată. Doctorul momentan este offline și nu putem accepta plăți pentru acesta. Între timp puteți alege alți doctori din listă care sunt disponibili.':
    'We are sorry for the inconvenience. The doctor is offline at the moment, so we cannot take payments. Meanwhile you can choose other doctors from the list who are available.',
  Nesterilizat: 'Not neutered',
  'Nu puteți include adrese de email în cadrul explicației.':
    'You cannot include e-mail addresses in the explanation.',
  'Nu puteți include linkuri în cadrul explicației.': 'You cannot include links in the explanation.',
  'Nu puteți include numere de telefon în cadrul explicației.':
    'You cannot include phone numbers in the explanation.',
  'Nu s-a găsit niciun doctor': 'No doctor found',
  'Nu uita să pui prefixul': 'Do not forget the prefix',
  Nume: 'Name',
  'Număr de telefon la care vei fi sunat': 'Phone number at which you will be called',
  'Număr de telefon la care vei suna': 'Phone number that you will call',
  'Pentru a fi sigur că totul este în ordine, îți recomandăm să intrii pe link-ul de mai sus cu':
    'To be sure that everything works, we recommend opening the link above',
  'Procesatorul de plată nu ne-a răspuns încă. Nu este nevoie să plătești din nou.':
    'The payment processor has not answered yet. There is no need to pay again.',
  'Îți spunem aici cum s-a încheiat plata, imediat ce aflăm.':
    'We will tell you here how the payment ended, as soon as we know.',
  'Așteptăm rezultatul plății': 'Waiting for the result of your payment',
  'Plata efectuată cu succes!': 'Payment successful!',
  'Plata nu a fost efectuată': 'The payment has not been made',
  Platformă: 'Platform',
  'Plătește cu cardul': 'Pay by card',
  'Poți continua conversația': 'You can continue the conversation',
  'Poți reîncerca apăsând butonul de mai sus': 'You can try again with the button above',
  'Puteți să ignorați această întrebare. Conversațiile active le găsiți tot timpul în secțiunea "În așteptare"':
    'You can ignore this question. Active conversations are always under "Waiting"',
  'Raportează problemă': 'Report a problem',
  'Redeschide conversația': 'Reopen the conversation',
  Returnare: 'Refund',
  'Scrie întrebare suplimentară': 'Write a follow-up question',
  Selectat: 'Selected',
  'Se încarcă lista de doctori...': 'Loading the doctors...',
  'Selectează noul interval orar': 'Choose the new time',
  Sterilizat: 'Neutered',
  'Te vom anunța pe email imediat ce primești un răspuns.':
    'We will e-mail you as soon as you have an answer.',
  'Termeni și condiții': 'Terms and conditions',
  'Textul este prea lung.': 'The text is too long.',
  'Timp rămas până la consultația video:': 'Time left until the video consultation:',
  Tip: 'Kind',
  Titlu: 'Title',
  'Trebuie să acordați permisiunea aplicației de a folosi microfonul și camera video.':
    'You have to allow the application to use the microphone and the camera.',
  'Trimite clarificări (gratuit)': 'Send clarifications (free)',
  'Vă rugăm să alegeți un alt interval orar pentru a plăti consultația video.':
    'Please choose another time to pay for the video consultation.',
  'a solicitat clarificări': 'has asked for clarifications',
  'are semnal și baterie': 'has signal and battery',
  'click aici': 'click here',
  'click aici pentru detalii': 'click here for details',
  'copiază link': 'copy the link',
  'de minute înainte de consultație vei primi o notificare ca să-ți aducă aminte':
    'minutes before the consultation you will get a reminder',
  'de pe care vei suna': 'from which you will call',
  'imagini!': 'images!',
  lei: 'lei',
  'la prețul redus de': 'at the reduced price of',
  'minute înainte': 'minutes earlier',
  'pe care vei fi sunat': 'on which you will be called',
  'prețul original de': 'the original price of',
  'până când expiră sau o poți redeschide după ce expiră la':
    'until it expires, or reopen it after it has expired at',
  telefonică: 'by phone',
  video: 'video',
  'Îl vei contacta pe pacient la data și ora stabilite, sunând la numărul de telefon specificat mai sus':
    'You will contact the patient on the agreed date and time, by calling the phone number above',
  'Îți recomandăm să te asiguri că dispozitivul de pe care vei intra în consultație are microfon, sunet și acces la Internet':
    'Please make sure that the device you will use has a microphone, sound and Internet access',
  'Îți recomandăm să te asiguri că telefonul': 'Please make sure that the phone',
  'în fața numărului de telefon al pacientului pentru a-ți ascunde numărul tău de telefon':
    "in front of the patient's phone number, to hide your own",
  'Întreabă încă un doctor': 'Ask another doctor',
  Întrebare: 'Question',
  'Întrebarea nu a fost trimisă deoarece a aparut o eroare la plată':
    'The question has not been sent because the payment failed',
  'Întâmpini dificultăți cu această întrebare?': 'Do you have difficulties with this question?',
  'tipurile PNG, JPEG, sau PDF': 'the types PNG, JPEG or PDF',
};
