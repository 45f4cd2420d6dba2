/**
 * Pairs the Romanian texts for choosing a consultation time, giving access to the camera and
 * microphone, and leaving a video call with their English. Some entries are halves of one
 * sentence: "Unfortunately, on" needs a day after it before "no slot is available." can close it,
 * so neither half can be reworded alone. The same holds for the browser settings path that ends in
 * an arrow and the piece that begins with "and choose". The word 'Allow' is the same in both
 * languages because it quotes the label of a button, and the quotes around it are part of the key.
 */
export const videoMeetings = {
  'Din păcate în ziua de': 'Unfortunately, on',
  'nu este niciun slot disponibil.': 'no slot is available.',
  'Vă rugăm să alegeți o altă zi.': 'Please choose another day.',
  'Are intervale libere': 'Has free times',
  'Ziua consultației': 'Day of the consultation',
  'Access permisiuni': 'Permissions',
  'Intră doar cu camera': 'Join with the camera only',
  'Intră doar cu microfonul': 'Join with the microphone only',
  'Nici microfonul nu este permis.': 'The microphone is not allowed either.',
  'Nu am găsit niciun microfon': 'We have found no microphone',
  'Conectează un microfon sau niște căști și încearcă din nou, ori deschide conversația pe telefon.':
    'Connect a microphone or a headset and try again, or open the conversation on your phone.',
  'Camera sau microfonul sunt folosite de alt program':
    'Another program is using the camera or the microphone',
  'Închide celelalte aplicații și pagini cu apeluri video, apoi încearcă din nou.':
    'Close other applications and pages with video calls, then try again.',
  "Pentru a acorda permisiunile necesare, vă rugăm să apăsați butonul 'Allow' ca în poza de mai jos.":
    "To give the necessary permissions, please press the button 'Allow' as in the picture below.",
  'Pentru a acorda permisiunile necesare, vă rugăm să mergeți la Setări (browser) -> Confidențialitate și Securitate -> Setări Site-uri ->':
    'To give the necessary permissions, please go to Settings (browser) -> Privacy and security -> Site settings ->',
  'Reîncarcă pagina cu noile permisiuni': 'Reload the page with the new permissions',
  "și să alegeți 'Allow' ca în poza de mai jos.": "and choose 'Allow' as in the picture below.",
  'Ești sigur că vrei să părăsești consultația video?':
    'Are you sure that you want to leave the video consultation?',
  'Părăsește consultația': 'Leave the consultation',
  'Consultație video | Kelvora': 'Video consultation | Kelvora',
  'Pentru a vă putea alătura unei consultații video, trebuie să acordați permisiunea aplicației de a folosi microfonul și camera video.':
    'To join a video consultation, you need to allow the application to use your microphone and camera.',
};
