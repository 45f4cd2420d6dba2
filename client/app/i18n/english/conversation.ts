export const conversation = {
  'Ai solicitat clarificări': 'You have asked for clarifications',
  'a solicitat clarificări': 'has asked for clarifications',
  Anonim: 'Anonymous',
  Clarificare: 'Clarification',
  'Cod ref.': 'Ref. code',
  'Conversația nu mai este valabilă': 'The conversation is no longer available',
  Data: 'Date',
  'Date de programare propuse de către pacient': 'Times proposed by the patient',
  'Date de programare propuse de tine': 'Times proposed by you',
  'Detalii consultație video': 'About the video consultation',
  Factură: 'Invoice',
  'Intervalul orar': 'Time',
  Nesterilizat: 'Not neutered',
  'Puteți să ignorați această întrebare. Conversațiile active le găsiți tot timpul în secțiunea "În așteptare"':
    'You can ignore this question. Active conversations are always under "Waiting"',
  Returnare: 'Refund',
  Sterilizat: 'Neutered',
};
