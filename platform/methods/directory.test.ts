/*
 * Checks the doctor directory through client connections to one platform filled with demo data.
 * The first test searches the public lists for private details, and the second moves doctors
 * within a specialty. Both share the platform, so the order saved by the second test stays in its
 * data.
 */
import { expect, test } from 'vitest';
import { hashPassword } from '../../model/rules/credentials';
import type { UserRole } from '../../model/records/user';
import { startPlatform, TestClient } from '../ddp/test-client';
import { addDemoData, demoLogins } from '../demo/demo-data';

const platform = await startPlatform();
await addDemoData(platform);

const connect = () => TestClient.connect(platform.rootUrl);

/**
 * Opens a new connection and logs in the first demo account with this role. The login method
 * expects the password already hashed.
 */
async function signIn(role: UserRole): Promise<TestClient> {
  const client = await connect();
  const { email, password } = demoLogins.find((login) => login.role === role)!;
  await client.call('login', { user: { email }, password: hashPassword(password) });
  return client;
}

test("the public lists of doctors don't contain private data such as phone numbers", async () => {
  const visitor = await connect();
  const answers = [
    await visitor.call('getDoctorsByCategory', 'Cardiologie'),
    await visitor.call('getDoctorsList'),
    await visitor.call('getDoctorsListCategoryInfo', 0, 70, 9),
  ];
  // Searching the answers as one text finds a private value at whatever depth it sits.
  const told = JSON.stringify(answers);
  for (const { emails, doctorProfile } of platform.data.users.find((user) => user.doctorProfile)) {
    expect(told).not.toContain(emails![0]!.address);
    expect(told).not.toContain(doctorProfile!.phone);
  }
  expect(told).not.toMatch(/"(feeTransfers|documents|priceSettings|feedbacks|address|phone)"/);
});

test("only administrators can change the order of a specialty's doctors", async () => {
  const admin = await signIn('admin');
  const order = async () =>
    (await admin.call('getDoctorsByCategory', 'Cardiologie')).map((doctor) => doctor._id);
  const [first, second, third, ...rest] = await order();

  await expect(
    (await signIn('doctor')).call('moveDoctorUpInDoctorList', 'Cardiologie', 1),
  ).rejects.toMatchObject({ error: 403 });
  // With [first, second, third], moving index 2 up gives [first, third, second], and moving index
  // 0 down gives [third, first, second]. The last move starts at the top, so it changes nothing.
  await admin.call('moveDoctorUpInDoctorList', 'Cardiologie', 2);
  await admin.call('moveDoctorDownInDoctorList', 'Cardiologie', 0);
  await admin.call('moveDoctorUpInDoctorList', 'Cardiologie', 0);
  expect(await order()).toEqual([third, first, second, ...rest]);

  const { Cardiologie } = await admin.call('getPredeterminedDoctorsListCategoryInfo', ['Cardiologie']);
  expect(Cardiologie!.doctors[0]!._id).toBe(third);
  expect(Cardiologie!.numberOfDoctors).toBe(rest.length + 3);
});
