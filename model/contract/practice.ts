/** How doctors bring patients to their practice page. */
export interface PracticeMethods {
  // The link leads to the calling doctor's practice, whatever base address is sent.
  sendVirtualPracticeLinkViaSms(doctorId: string, basePath: string, phone: string): void;
  sendVirtualPracticeLinkViaEmail(doctorId: string, basePath: string, email: string): void;
}
