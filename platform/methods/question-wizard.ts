import type { QuestionWizardMethods } from '../../model/contract/question-wizard';
import { hasValidCardSaved } from '../../model/rules/payments';
import { reducedPrice } from '../../model/rules/order';
import { FlagTypes } from '../../model/tables/feature-flags';
import { isOn } from '../data/flags';
import { Handlers, requireRole, requireUser } from '../ddp/handlers';
import { askQuestion } from '../questions/ask';
import { canUseCode, codeNamed, worthOf } from '../questions/codes';
import { requestConsultation } from '../questions/consultation';
import { recordPayment } from '../questions/payment';

export const questionWizardMethods = {
  checkScheduledEventsActive: (call) => isOn(call, FlagTypes.SCHEDULED_EVENTS),
  canUseCode: (call, code, _userId, doctorId, isFollowUp, _price, inPractice) =>
    canUseCode(call, String(code), {
      userId: requireUser(call)._id,
      doctorId,
      isFollowUp: !!isFollowUp,
      inPractice: !!inPractice,
    }),
  getNewPrice(call, text, currentPrice) {
    requireUser(call);
    const code = codeNamed(call, String(text));
    return code ? reducedPrice(currentPrice, worthOf(call, code)) : currentPrice;
  },
  createQuestion(call, form, doctorId, parentId, _parentIndex, origin, source, saveCard, userEnv) {
    const patient = requireRole(call, 'patient');
    const request = { form, doctorId, parentId, source, userEnv };
    const isConsultation = 'voiceOrVideo' in Object(form);
    const { _id: questionId, type } = (isConsultation ? requestConsultation : askQuestion)(
      call,
      patient,
      request,
    );
    if (!type?.price) {
      recordPayment(call, questionId);
      return {
        questionId,
        freeQuestion: true,
        freeAnswer: !!call.users.get(doctorId)?.doctorProfile?.freeAnswer,
      };
    }
    return {
      questionId,
      mobilpay: call.cardProcessor.begin(questionId, origin, !!saveCard),
      hasToken: hasValidCardSaved(patient, call.now()),
    };
  },
} satisfies Handlers<QuestionWizardMethods>;
