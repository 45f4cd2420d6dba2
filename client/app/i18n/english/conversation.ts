/**
 * Maps Romanian text to English for a conversation with a doctor, from asking and paying to
 * answers, appointments and ratings. Keys must match exactly: 'e-mail' and 'email' variants of one
 * sentence are two entries with the same English, so the map can't be reversed. Fragments such as
 * 'Ai atins limita maximă de' and 'imagini!' leave room for a value beside them, and 'Cu' becomes
 * a single space because English shows no word there. Payment messages distinguish failed, unknown
 * and refunded outcomes; keep those meanings apart when rewording, since they tell patients
 * whether to pay again.
 */
export const conversation = {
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
  'Ai oprit notificările, așa că notează-ți ora consultației.':
    'You have turned off notifications, so make a note of the time of your consultation.',
  'Ai solicitat clarificări': 'You have asked for clarifications',
  'Ajutor / asistență clienți': 'Help / customer support',
  'Alte informații importante': 'Other important information',
  'Alătură-te Consultației Video': 'Join the video consultation',
  Anonim: 'Anonymous',
  'Apel video în browser': 'Video call in the browser',
  'Asistență clienți': 'Customer support',
  'Beneficiază de preț redus': 'Benefit from a reduced price',
  'Butonul se va activa la ora stabilită': 'The button will work at the agreed time',
  'Cardul tău a fost procesat cu succes, iar cererea ta de consultație a fost trimisă.':
    'Your card has been processed and your consultation request has been sent.',
  'Cardul tău a fost procesat cu succes, iar întrebarea ta a fost trimisă.':
    'Your card has been processed and your question has been sent.',
  'Cardul tău nu a fost procesat': 'Your card has not been processed',
  'Caută doctor / specialitate': 'Search for a doctor / specialty',
  'Ceasul acestui dispozitiv este greșit.': "This device's clock is wrong.",
  'Cere a doua opinie': 'Ask for a second opinion',
  'Vrei o părere doar despre unele analize? Pune o întrebare nouă.':
    'Would you like an opinion on only some of the tests? Ask a new question.',
  Clarificare: 'Clarification',
  'Clarificarea a fost transmisă!': 'The clarification has been sent!',
  'Ca să muți sau să anulezi consultația, te rugăm să contactezi echipa de asistență clienți.':
    'To move or cancel the consultation, please contact customer support.',
  'Cod ref.': 'Ref. code',
  'Confirmă consultația': 'Confirm the consultation',
  'Consultația a fost confirmată de către pacient': 'The patient has confirmed the consultation',
  'Consultația nu a fost confirmată.': 'The consultation was not confirmed.',
  'Consultația nu a putut fi confirmată. Te rugăm să încerci din nou. Dacă eroarea persistă, scrie-ne la':
    'The consultation could not be confirmed. Please try again. If the error persists, write to',
  'Consultația ta a fost confirmată': 'Your consultation is confirmed',
  'Consultația video nu a putut fi creată!': 'The video consultation could not be created!',
  'Consultația video nu a putut fi deschisă.': 'The video consultation could not be opened.',
  'Contactează asistență clienți': 'Contact customer support',
  'Conversația a expirat dar o poți redeschide la tariful standard pentru prima întrebare.':
    'The conversation has expired, but you can reopen it at the standard price of a first question.',
  'Conversația nu mai este valabilă': 'The conversation is no longer available',
  'Conversația va expira în ': 'The conversation will expire in ',
  Cu: ' ',
  'Dacă consultația nu a avut loc, te rugăm să contactezi echipa de asistență clienți.':
    "If the consultation didn't take place, please contact customer support.",
  'Dacă dorești încă o opinie pentru această întrebare folosește această opțiune pentru a primi încă un răspuns de la alt doctor. Ai posibilitatea să editezi întrebarea înainte să o trimiți.':
    'If you would like another opinion on this question, you can have a further answer from another doctor. You can edit the question before you send it.',
  'Dacă nu ți se potrivește nicio oră, te rugăm să contactezi echipa de asistență clienți.':
    'If none of these times suits you, please contact customer support.',
  'Dacă numărul s-a schimbat, te rugăm să contactezi echipa de asistență clienți':
    'If the number has changed, please contact customer support',
  'Dacă problema persistă, te rugăm ne contactezi la': 'If the problem persists, please write to',
  'Dacă întâmpini probleme tehnice contactează-ne la': 'If you run into technical problems, write to',
  Data: 'Date',
  'Data și ora programării': 'Date and time of the appointment',
  'Consultația nu mai are loc.': 'The consultation is off.',
  'Consultația nu a avut loc. Căutăm altă oră și te anunțăm.':
    "The consultation didn't take place. We are looking for another time and will tell you.",
  'Plata consultației a fost restituită.': 'The payment for the consultation was refunded.',
  'Datele s-au schimbat între timp. Verifică-le înainte să încerci din nou.':
    'The data has changed in the meantime. Check it before you try again.',
  'Date de programare propuse de alt doctor': 'Times proposed by another doctor',
  'Date de programare propuse de către pacient': 'Times proposed by the patient',
  'Doctorul are deja o consultație la această oră.': 'The doctor has another consultation at that time.',
  'Doctorul nu poate ține consultația. Căutăm alt doctor și te anunțăm.':
    "The doctor can't hold the consultation. We are looking for another one, and will tell you.",
  'Niciuna dintre ore nu mai este liberă. Dacă doctorul nu îți propune în curând altele, te rugăm să contactezi echipa de asistență clienți.':
    "None of the times is free any more. If the doctor doesn't suggest others soon, please contact customer support.",
  'Ora nu este rezervată până nu o confirmi.': "The time isn't reserved until you confirm it.",
  'Ora stabilită de pacient cu acest doctor': 'The time that the patient agreed with this doctor',
  'Orele propuse aici nu mai sunt valabile.': 'The times suggested here no longer count.',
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
  'Evaluarea nu a putut fi salvată.': 'The rating could not be saved.',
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
  'Intervalul orar nu a putut fi schimbat.': 'The time could not be changed.',
  'Link pe care vei intra pentru consultație': 'The link to your consultation',
  'Modifică răspuns': 'Edit the answer',
  'Modifică scrisoare medicală': 'Edit the medical letter',
  'Momentan nu putem să procesăm plati': 'We cannot process payments at the moment',
  'Ne cerem scuze pentru inconveniența creată. Doctorul momentan este offline și nu putem accepta plăți pentru acesta. Între timp puteți alege alți doctori din listă care sunt disponibili.':
    'We are sorry for the inconvenience. The doctor is offline at the moment, so we cannot take payments. Meanwhile you can choose other doctors from the list who are available.',
  Nesterilizat: 'Not neutered',
  'Nu s-a găsit niciun doctor': 'No doctor found',
  'Nu poți adăuga imagini aici, dar doctorul ți le poate cere, gratuit.':
    "You can't add images here, but the doctor can ask you for them, free of charge.",
  'Nu uita să pui prefixul': 'Do not forget the prefix',
  Nume: 'Name',
  'Număr de telefon la care vei fi sunat': 'Phone number at which you will be called',
  'Număr de telefon la care vei suna': 'Phone number that you will call',
  'Pentru a fi sigur că totul este în ordine, îți recomandăm să intrii pe link-ul de mai sus cu':
    'To be sure that everything works, we recommend opening the link above',
  'Nu este nevoie să plătești din nou.': 'There is no need to pay again.',
  'Plătește aici numai dacă vrei un răspuns și de la acest doctor.':
    'Pay here only if you want an answer from this doctor too.',
  'Ultima plată': 'Last payment',
  'Îți spunem aici cum s-a încheiat plata, imediat ce aflăm.':
    'We will tell you here how the payment ended, as soon as we know.',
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
  'Te vom anunța în notificările tale de pe Kelvora imediat ce primești un răspuns.':
    'We will tell you in your Kelvora notifications as soon as you have an answer.',
  'Te vom anunța pe e-mail imediat ce primești un răspuns.':
    'We will e-mail you as soon as you have an answer.',
  'Te vom anunța pe email imediat ce primești un răspuns.':
    'We will e-mail you as soon as you have an answer.',
  'Te vom anunța prin SMS imediat ce primești un răspuns.':
    'We will send you an SMS as soon as you have an answer.',
  'Termeni și condiții': 'Terms and conditions',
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
  'Alege alt doctor': 'Choose another doctor',
  'Întreabă încă un doctor': 'Ask another doctor',
  Întrebare: 'Question',
  'Întrebarea nu a fost trimisă deoarece a aparut o eroare la plată':
    'The question has not been sent because the payment failed',
  'Întâmpini dificultăți cu această întrebare?': 'Do you have difficulties with this question?',
  'tipurile PNG, JPEG, sau PDF': 'the types PNG, JPEG or PDF',
  Răspuns: 'Answer',
  'Răspunsul a fost trimis.': 'The answer has been sent.',
  'Răspuns nou de la': 'New answer from',
  'Ai primit răspunsul între timp': 'The answer has arrived in the meantime',
  'Ai trimis întrebarea și altui doctor. Modificările de aici nu ajung la el.':
    'You have also sent the question to another doctor, who will not see changes made here.',
  'Deschide conversația': 'Open the conversation',
  'Conversația a continuat.': 'The conversation has continued.',
  'Deschide continuarea': 'Read on',
  'Întrebarea s-a încheiat între timp': 'The question has been closed in the meantime',
  'Modificările tale nu au fost trimise. Le poți folosi într-o altă întrebare:':
    'Your changes have not been sent. You can use them in another question:',
  'Textul tău nu a fost trimis': 'Your text has not been sent',
  'Copiază textul': 'Copy the text',
  'Textul a fost copiat.': 'The text has been copied.',
  'Întrebarea nu a putut fi modificată.': 'The question could not be changed.',
  'Mesajul nu a putut fi trimis.': 'The message could not be sent.',
  'Dorești să instalezi aplicația?': 'Would you like to install the app?',
  'Pentru a accesa facil aplicația Kelvora, apasă pe butonul':
    'To have the Kelvora app close at hand, press the button',
  'ca în imaginea de mai jos. Aceasta se va salva lângă restul aplicațiilor de pe telefonul tău pentru acces facil.':
    'as in the picture below. It will be saved beside the other apps on your phone.',
  'Nu doresc instalare': 'No, thank you',
  'Da, adaugă': 'Yes, add it',
  'Acest mesaj poate fi afișat public în profilul doctorului ca testimonial':
    "This message may be shown publicly on the doctor's profile",
  'Alege unul dintre intervalele propuse de către doctor':
    'Pick one of the time slots suggested by the doctor',
  'Alternativ, ne poți contacta pe email/telefon': 'You can also reach us by e-mail or phone',
  'Aprecierea ta': 'Your rating',
  'Ce te-a nemulțumit?': 'What were you not happy with?',
  Confirmă: 'Confirm',
  'Confirmă data pentru consultație': 'Confirm the time of the consultation',
  'Confirmă mesaj de mulțumire': 'Confirm your thank-you message',
  'Da, notifică': 'Yes, notify',
  'Dacă ai o problemă cu Kelvora': 'If you have a problem with Kelvora,',
  'Dacă dorești să fii notificat, va trebui să confirmi apăsând pe butonul':
    'To be notified, you will have to confirm by pressing the button',
  'Dacă exista orice fel de problemă cu această întrebare trimite un mesaj către echipa Kelvora.':
    'If there is any problem with this question, send a message to the Kelvora team.',
  'Descrierea problemei': 'Description of the problem',
  'Doctorul nu îți poate răspunde aici.': "The doctor can't reply to you here.",
  'Doctorul nu va putea să îți răspundă, dar dacă dorești un răspuns, folosește butonul pentru întrebare suplimentară':
    'The doctor will not be able to reply; if you would like an answer, use the button for a follow-up question',
  'Dorești să primeşti notificare când doctorul răspunde la întrebare?':
    'Would you like to be notified when the doctor answers your question?',
  'Echipa Kelvora va investiga problema: ': 'The Kelvora team will look into the problem: ',
  'Eroare le trimitere!': 'Could not be sent!',
  'Mesajul a fost trimis': 'The message has been sent',
  'Te rugăm să încerci din nou.': 'Please try again.',
  'Ești mulțumit(ă) de răspuns?': 'Are you happy with the answer?',
  'Ești sigur că vrei să confirmi această dată': 'Are you sure you want to confirm this time',
  'Ex: Nu pot deschide fișierele atașate': 'E.g. I cannot open the attached files',
  Modific: 'Change it',
  'Nu doresc notificare': 'No notification, thank you',
  'Numărul de telefon a fost salvat cu succes. Vei primi un SMS atunci când doctorul va răspunde la întrebare.':
    'Your phone number has been saved. You will get an SMS when the doctor answers your question.',
  'Număr de telefon salvat': 'Phone number saved',
  'Ora exactă': 'Exact time',
  'Ocazional, în funcție de disponibilitatea doctorului, acest timp poate fi mai lung.':
    "Occasionally it may take longer, depending on the doctor's availability.",
  'Oferă un mesaj de mulțumire doctorului': 'Write the doctor a thank-you message',
  'Poți face o sesizare către asistență clineți': 'You can write to customer support about it',
  'Poți furniza numărul de telefon dacă dorești să primești o':
    'You can leave your phone number if you would like an',
  Pseudonim: 'Nickname',
  'Te rugăm să NU incluzi detalii medicale sau alte întrebări către doctor':
    'Please do NOT include medical details or further questions to the doctor',
  'Te vom anunța pe email tău când primești răspuns:': 'We will tell you by e-mail when you have an answer:',
  'Timpul de răspuns estimat este': 'The estimated response time is',
  'Șterge textul': 'Delete the text',
  'asistență clienți': 'customer support',
  'atunci când doctorul va răspunde la': 'when the doctor answers your',
  'ca în imaginea de mai jos': 'as in the picture below',
  'cererea de consultație': 'request for a consultation',
  'lasă un mesaj echipei de': 'leave a message for the team of',
  'luni-vineri 11:00-16:00': 'Monday to Friday 11:00-16:00, Romanian time',
  'necunoscut, deoarece doctorul este ': 'unknown, since the doctor is ',
  'notificare prin SMS': 'SMS notification',
  'program extins': 'extended hours',
  'Înainte să trimiți': 'Before you send it',
  întrebare: 'question',
  'Intervalul orar a fost ocupat înainte să se încheie plata.':
    'Somebody else took the time slot before your payment was through.',
  'Dacă banii au fost luați de pe card, se întorc.': 'If money was taken from your card, it comes back.',
  'Reducerea cu care ai întrebat nu mai este valabilă.': 'The discount of this question is no longer valid.',
  'Apasă din nou dacă ești de acord cu noul preț.': 'Press again if you agree to the new price.',
  'Nu știm încă cum s-a încheiat plata. Verifică la bancă înainte să plătești din nou.':
    "We don't know yet how the payment ended. Check with your bank before you pay again.",
  'De plătit': 'To pay',
};
