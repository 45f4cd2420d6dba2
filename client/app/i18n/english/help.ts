/**
 * Serves two things: a support chat with its files and closing rating, and a set of common
 * questions with their answers. Question and answer are separate entries, joined by nothing but
 * their place here. The answers state how the product behaves, such as a cheaper follow-up while
 * the conversation is open, so a change to such a rule needs both languages rewritten. They also
 * quote labels: “Delete card” has to stay equal to the value of 'Șterge card' in patientAccount.
 * The quotes inside keys are the Romanian „ and ”, and straight ones would make a different key.
 * 'Scrie' alone means 'Typing', unlike 'Scrie un mesaj'.
 */
export const help = {
  'A aparut o eroare neprevăzută la trimiterea mesajului!':
    'An unexpected error occurred while the message was being sent!',
  Ajutor: 'Help',
  'Apasă emoji-ul care descrie cel mai bine starea ta!': 'Click the emoji that best describes your mood!',
  'Ajutor | Kelvora': 'Help | Kelvora',
  'Asigura-te că ai selectat fișierul corect înainte de-al trimite!':
    'Make sure that you have chosen the right file before you send it!',
  'Asistență clienți | Kelvora': 'Customer support | Kelvora',
  'Conversația s-a încheiat înainte să trimiți:': 'The conversation ended before you could send:',
  Citit: 'Read',
  'Confirmi trimiterea fișierului': 'Do you want to send the file',
  'Contactează un agent pe chat': 'Chat with an agent',
  'Conversația a fost încheiată!': 'The chat has been closed!',
  'Conversația nu a putut fi încheiată.': 'The chat could not be closed.',
  'Cât de mulțumit ești de ajutorul primit?': 'How satisfied are you with the help you received?',
  'Eroare contact suport!': 'Support could not be reached!',
  'Fișier atașat': 'Attached file',
  'Fișierul nu a putut fi șters.': 'The file could not be deleted.',
  'Fișierul selectat depășește limita de 10 MB!': 'The selected file exceeds the 10MB limit!',
  Mesaje: 'Messages',
  'Notifică utilizator': 'Notify the user',
  'Pornește chat': 'Start chat',
  Scrie: 'Typing',
  'Scrie un mesaj': 'Write a message',
  'Sesiunea de chat cu asistența clienți s-a încheiat. Te rugăm să ne lași o evaulare.':
    'Your chat with customer support has ended. Please leave us a rating.',
  'Trimis de': 'Sent by',
  'Timp răspuns estimat: <2 ore (pe timpul zilei)': 'Estimated response time: <2 hours (daytime)',
  'imagini, clipuri video și documente PDF': 'pictures, videos and PDF documents',
  'Încheie conversația': 'End chat',
  'Întrebări comune': 'Common questions',

  'Cum pun o întrebare unui doctor?': 'How do I ask a doctor a question?',
  'Alege un doctor din listă, apasă „Scrie întrebare” și descrie ce te îngrijorează. Poți atașa fotografii și analize. După plată, întrebarea ajunge imediat la doctor.':
    'Choose a doctor from the list, press “Write question” and describe what worries you. You can attach photos and test results. Once you have paid, the doctor gets the question at once.',
  'În cât timp primesc răspunsul?': 'How soon do I get the answer?',
  'Timpul obișnuit de răspuns este scris lângă numele fiecărui doctor. Te anunțăm prin e-mail sau SMS când răspunsul a sosit.':
    'The usual response time stands beside each doctor’s name. We tell you by e-mail or SMS when the answer is here.',
  'Ce fac dacă este o urgență?': 'What do I do in an emergency?',
  'Sună la 112. Platforma nu înlocuiește serviciile de urgență și nici consultul la cabinet.':
    'Call 112. The platform replaces neither the emergency services nor a visit to a practice.',
  'Nu știu la ce specialitate să scriu. Ce aleg?':
    'I don’t know which specialty to write to. What do I choose?',
  'Alege „Nu cunoști specialitatea?”, iar noi trimitem întrebarea doctorului potrivit.':
    'Choose “Don’t know the specialty?”, and we send the question to the right doctor.',
  'Cine îmi vede întrebarea?': 'Who sees my question?',
  'Doctorii cărora le este trimisă și echipa Kelvora. Dacă bifezi „Doresc anonimitate”, doctorii nu îți văd numele.':
    'The doctors to whom it is sent, and the Kelvora team. If you tick “I want to stay anonymous”, the doctors don’t see your name.',
  'Pot pune o întrebare suplimentară?': 'Can I ask a follow-up question?',
  'Da. Cât timp conversația este deschisă și doctorul primește întrebări, o întrebare suplimentară costă mai puțin.':
    'Yes. While the conversation is open and the doctor takes questions, a follow-up question costs less.',
  'Ce se întâmplă dacă doctorul nu răspunde?': 'What happens if the doctor doesn’t answer?',
  'Trimitem întrebarea altui doctor din aceeași specialitate. Dacă întrebarea se închide fără răspuns, scrie-ne pe chat ca să îți returnăm banii.':
    'We send the question to another doctor of the same specialty. If it is closed without an answer, write to us in the chat to get your money back.',
  'De ce a eșuat plata?': 'Why did the payment fail?',
  'Motivul este scris în conversație. De obicei ajută să verifici limita cardului sau să încerci cu alt card: întrebarea ta rămâne salvată.':
    'The reason is written in the conversation. It usually helps to check the card’s limit or to try another card: your question stays saved.',
  'Unde găsesc factura?': 'Where do I find the invoice?',
  'În conversație, imediat după ce plata a fost acceptată.':
    'In the conversation, as soon as the payment has been accepted.',
  'Cum îmi șterg cardul salvat?': 'How do I delete my saved card?',
  'Intră în profil, la „Portofel”, și apasă „Șterge card”. Nu păstrăm numărul cardului, doar ultimele cifre.':
    'Go to “Wallet” in your profile and press “Delete card”. We don’t keep the card’s number, only its last digits.',
};
