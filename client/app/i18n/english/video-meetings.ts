/** The calendar of a doctor's free slots. */
export const videoMeetings = {
  'Din păcate în ziua de': 'Unfortunately, on',
  'nu este niciun slot disponibil.': 'no slot is available.',
  'Vă rugăm să alegeți o altă zi.': 'Please choose another day.',
  'Are intervale libere': 'Has free times',
  'Ziua consultației': 'Day of the consultation',
};
