/**
 * Sends the link to a doctor's virtual practice to a phone number or e-mail address chosen by the
 * caller.
 */
export interface PracticeMethods {
  // The server ignores `basePath`.
  sendVirtualPracticeLinkViaSms(doctorId: string, basePath: string, phone: string): void;
  sendVirtualPracticeLinkViaEmail(doctorId: string, basePath: string, email: string): void;
}
