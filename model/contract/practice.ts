export interface PracticeMethods {
  // The server ignores `basePath`: the link always opens the doctor's practice page.
  sendVirtualPracticeLinkViaSms(doctorId: string, basePath: string, phone: string): void;
  sendVirtualPracticeLinkViaEmail(doctorId: string, basePath: string, email: string): void;
}
